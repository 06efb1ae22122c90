import { createAudioPlayer, setAudioModeAsync } from 'expo-audio';
import { ImpactFeedbackStyle, impactAsync } from 'expo-haptics';
import beepSound from '../../assets/beep.wav';

let player: ReturnType<typeof createAudioPlayer> | null = null;

/** A short sound, also on a silenced phone. */
export function beep() {
  try {
    if (!player) {
      player = createAudioPlayer(beepSound);
      setAudioModeAsync({ playsInSilentMode: true, interruptionMode: 'mixWithOthers' }) // music and directions go on
        .catch(() => {});
    }
    player.seekTo(0).catch(() => {});
    player.play();
  } catch {
    // a phone that cannot beep still scans
  }
}

export function tap() {
  impactAsync(ImpactFeedbackStyle.Medium).catch(() => {});
}
