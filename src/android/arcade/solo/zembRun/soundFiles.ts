/**
 * Ties the names of sounds to the audio files in the assets, which soundStore turns into players.
 * An event's name is used as the key as it stands, so a new event needs an entry of the same name
 * here. The exception is a stomp, which has four files and is chosen by the combo, held between 1
 * and 4. The paths are written out in full because a bundler has to read them without running the
 * code.
 */
export const EFFECT_FILES = {
  jump: require('../../../../../assets/arcade/jumprun/jump.mp3'),
  coin: require('../../../../../assets/arcade/jumprun/coin.mp3'),
  blockBump: require('../../../../../assets/arcade/jumprun/bump.mp3'),
  brickBreak: require('../../../../../assets/arcade/jumprun/brick.mp3'),
  stomp1: require('../../../../../assets/arcade/jumprun/stomp1.mp3'),
  stomp2: require('../../../../../assets/arcade/jumprun/stomp2.mp3'),
  stomp3: require('../../../../../assets/arcade/jumprun/stomp3.mp3'),
  stomp4: require('../../../../../assets/arcade/jumprun/stomp4.mp3'),
  shellKick: require('../../../../../assets/arcade/jumprun/kick.mp3'),
  powerUp: require('../../../../../assets/arcade/jumprun/powerup.mp3'),
  hurt: require('../../../../../assets/arcade/jumprun/hurt.mp3'),
  checkpoint: require('../../../../../assets/arcade/jumprun/checkpoint.mp3'),
  spring: require('../../../../../assets/arcade/jumprun/spring.mp3'),
  skid: require('../../../../../assets/arcade/jumprun/skid.mp3'),
  extraLife: require('../../../../../assets/arcade/jumprun/extralife.mp3'),
  stageClear: require('../../../../../assets/arcade/jumprun/clear.mp3'),
  victory: require('../../../../../assets/arcade/jumprun/victory.mp3'),
  gameOver: require('../../../../../assets/arcade/jumprun/gameover.mp3'),
};

/**
 * The keys make up the Track type. A loop is loaded when its track is first started.
 */
export const TRACK_FILES = {
  plains: require('../../../../../assets/arcade/jumprun/bgm-plains.mp3'),
  cavern: require('../../../../../assets/arcade/jumprun/bgm-cavern.mp3'),
  sky: require('../../../../../assets/arcade/jumprun/bgm-sky.mp3'),
  fortress: require('../../../../../assets/arcade/jumprun/bgm-fortress.mp3'),
  star: require('../../../../../assets/arcade/jumprun/bgm-star.mp3'),
};
