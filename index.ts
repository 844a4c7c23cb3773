// The order matters. Android may wake a killed app only to deliver positions: it draws nothing then, so no
// route file loads, and a recording whose task is not defined by now is cancelled by the system.
import './practice/rastreo';
import './shell/arranque';
import 'expo-router/entry';
