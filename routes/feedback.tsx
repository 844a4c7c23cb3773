import { despues } from '@/shell/despues';

export default despues(({ Feedback }) => Feedback);
