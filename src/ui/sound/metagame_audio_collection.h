/*
 * Declares the game's sounds outside matches, mostly through two lists of names that macros expand
 * into methods. A name in either list gets a Play method, and one in the long list also a Stop
 * method; sounds with variants are written out by hand and take an enum that is sent to the engine
 * as a switch. The constructor loads the bank, and from then on the methods pass names to
 * SoundPlayer. Only methods that change the music state or the tick count are non-const, so a
 * holder of a const pointer can play sounds but can't change either.
 */
#pragma once

#include "ui/sound/sound_player.h"

namespace ui {

// The enumerators' names are data: SetSwitch sends them to the engine as text, so renaming one
// here without the sound bank breaks the match. The same holds for the other enums passed to
// SetSwitch.
ENUM(MusicState, int32_t, None, DeckBuilding, MainMenu, SearchingForOpponent, SelectTour, Shop, Events, News,
     ClubSlam, TowerOfFortune, GachaSlow, Gacha, Brevaine,
     Unchanged)  // Unchanged is only for configurations: the current music goes on
ENUM(ArenaStingerSwitch, int32_t, NewYork, Rio, Sydney, Tokyo)
ENUM(EndMatchStingerSwitch, int32_t, Victory, Defeat)
ENUM(BagTypeSwitch, int32_t, Common, Silver, Gold, King, Platinum)
ENUM(OpeningTypeSwitch, int32_t, Long, Short)
ENUM(UnlockCardSwitch, int32_t, Common, Rare, Epic, Character)
ENUM(RevealCardSwitch, int32_t, Common, Rare, Epic, Character, String)
ENUM(CharacterEventSFX, int32_t, Default, Maya, Tarek, Nils, Ines, Odile, Ravi, Sena, Bruno, Kaya, Lior, Zora)

// Each name becomes a method that plays its event, such as PlayRankUp.
#define METAGAME_SOUNDS(PLAY)        \
  PLAY(ButtonBack)                   \
  PLAY(ButtonBlocked)                \
  PLAY(ButtonCancel)                 \
  PLAY(ButtonConfirm)                \
  PLAY(ButtonDefault)                \
  PLAY(ButtonSelect)                 \
  PLAY(ButtonPlay)                   \
  PLAY(ButtonShopConfirm)            \
  PLAY(ButtonShopSelect)             \
  PLAY(ButtonEquip)                  \
  PLAY(ButtonEquipString)            \
  PLAY(CameraTransition)             \
  PLAY(GiantLeaned)                  \
  PLAY(ErrorMessage)                 \
  PLAY(ScrollSelection)              \
  PLAY(UpgradePoint)                 \
  PLAY(UpgradePointTick)             \
  PLAY(LeagueChange)                 \
  PLAY(RankUp)                       \
  PLAY(TourUnlock)                   \
  PLAY(TourUnlockStart)              \
  PLAY(TourUnlockReveal)             \
  PLAY(GoldEarn)                     \
  PLAY(GemEarn)                      \
  PLAY(CardEarn)                     \
  PLAY(OfferPopup)                   \
  PLAY(BullseyeScoreCountIncrement)  \
  PLAY(BullseyeScoreCountCompletion) \
  PLAY(SignatureMoveUnlock)          \
  PLAY(BoosterVFX)                   \
  PLAY(BoosterUnlockedVFX)           \
  PLAY(CardUpgradeItemName)          \
  PLAY(CardUpgradeNumberChange)      \
  PLAY(BattlePassBadges)             \
  PLAY(BattlePassToastComplete)      \
  PLAY(BattlePassToastInOut)         \
  PLAY(BattlePassToastProgress)      \
  PLAY(TOFNormalCanOpening)          \
  PLAY(TOFJackpotCanOpening)         \
  PLAY(TOFSuperJackpotCanOpening)    \
  PLAY(TOFCardPicked)                \
  PLAY(TOFNormalCardFlipped)         \
  PLAY(TOFRareCardFlipped)           \
  PLAY(TOFEpicCardFlipped)           \
  PLAY(TOFStringCardFlipped)         \
  PLAY(TOFSkinCardFlipped)           \
  PLAY(TOFBombCardFlipped)           \
  PLAY(TOFGemFallback)

// Each of these also gets a method that stops it, such as StopMusic.
#define METAGAME_LONG_SOUNDS(PLAY) \
  PLAY(Music)                      \
  PLAY(TourUnlockApplause)         \
  PLAY(CupWon)                     \
  PLAY(ButtonCollectReward)        \
  PLAY(ButtonNewChallenge)         \
  PLAY(WildcardCapUnlock)          \
  PLAY(NewCardVFX)                 \
  PLAY(StringVFX)                  \
  PLAY(CardRerollEvent)            \
  PLAY(MaxedOutShowBag)            \
  PLAY(CardUpgradeReveal)          \
  PLAY(BattlePassLevelUnlock)      \
  PLAY(BattlePassLevelUp)          \
  PLAY(BattlePassCongratulations)

// Plays the music and all sounds of the screens around the matches. There is one for the whole program.
class MetagameAudioCollection : private SoundPlayer {
 public:
  // Loads the "metagame" bank and sets the music state to None.
  MetagameAudioCollection();

// PLAY(RankUp) becomes PlayRankUp(), which posts "PlayRankUp".
#define PLAY(Name) \
  void Play##Name() const { PostEvent("Play" #Name); }
  // The long list is expanded twice, here and with STOP below. A name must be in just one of the
  // lists, or its Play method would be defined twice.
  METAGAME_SOUNDS(PLAY)
  METAGAME_LONG_SOUNDS(PLAY)
#undef PLAY
#define STOP(Name) \
  void Stop##Name() const { StopEvent("Play" #Name); }
  METAGAME_LONG_SOUNDS(STOP)
#undef STOP

  void LateInitialization() const;  // call when the program is in front again
  // Sets a value and counts nothing, so one UnDimMusic ends any number of DimMusic calls.
  void DimMusic() const { SetParameter("MusicDim", 1); }
  void UnDimMusic() const { SetParameter("MusicDim", 0); }
  // The engine's parameter runs the other way: a volume of 0.25 is sent as 0.75. Values outside 0
  // to 1 aren't clamped here.
  void SetMusicVolume(float volume) const { SetParameter("MusicSilence", 1 - volume); }
  // Sends the state even if it is the current one; use SetMusicStateIfNeeded to avoid that.
  void SetMusicState(MusicState state);
  void SetMusicStateIfNeeded(MusicState state);
  // Returns the state last requested here, whether or not any music is playing.
  MusicState GetMusicState() const { return _currentMusicState; }

  // Only sets a switch and posts no event, unlike the stingers below.
  void PlayArenaStinger(ArenaStingerSwitch arena) const { SetSwitch("ArenaStinger", arena); }
  void PlayVictory() const { PlayStinger(EndMatchStingerSwitch::Victory); }
  void PlayDefeat() const { PlayStinger(EndMatchStingerSwitch::Defeat); }
  void PlayUpgradeAvailable() const;
  // For any other character it does nothing and logs nothing.
  void PlayVictoryCharacterSFX(CharacterEventSFX character) const;  // only two characters have such a sound

  // The first nine calls play a tick, the tenth plays the end.
  void PlayUpgradeSequence();
  // Call before a new run of ticks, or the count goes on from the last one.
  void ResetUpgradeSequence();

  // Written by hand because the lists only make methods without parameters.
  void PlayBagFalling(BagTypeSwitch bag = BagTypeSwitch::Common) const;
  void PlayBagOpening(BagTypeSwitch bag, OpeningTypeSwitch opening) const;
  void PlayCardReveal(RevealCardSwitch card) const;
  void PlayCardUnlock(UnlockCardSwitch card) const;
  void PlayNewCharacterVFX(CharacterEventSFX character) const;
  // These stop a sound by its event, so the variant it was started with isn't needed.
  void StopBagFalling() const { StopEvent("PlayBagFalling"); }
  void StopBagOpening() const { StopEvent("PlayBagOpening"); }
  void StopCardReveal() const { StopEvent("PlayCardReveal"); }
  void StopCardUnlock() const { StopEvent("PlayCardUnlock"); }
  void StopNewCharacterVFX() const { StopEvent("PlayNewCharacterVFX"); }
  // Keeps the sound's place, whereas StopWildcardCapUnlock ends it.
  void PauseWildcardCapUnlock() const;
  void ResumeWildcardCapUnlock() const;

 private:
  // Shared by PlayVictory and PlayDefeat.
  void PlayStinger(EndMatchStingerSwitch stinger) const;

  // Written only by SetMusicState, right after the engine is told, so the two stay in step.
  MusicState _currentMusicState = MusicState::None;
  // Calls of PlayUpgradeSequence since the last reset; it isn't capped at ten.
  int32_t _upgradeTicks = 0;
};

}  // namespace ui
