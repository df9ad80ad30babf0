#pragma once

#include "engine/core/color.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "presentation/hud/gameplay_interfaces.h"
#include "presentation/shown_champion.h"
#include "ui/cards/item_attribute_data.h"
#include "ui/framework/view.h"

namespace ui {
class Button;
class Image;
class PanelCompareStatsView;
class RectTransform;
class Text;
}  // namespace ui

namespace presentation {

class GameplayCharacterSkillsHUDView;
class GameplayEquipmentView;
class GameplaySignatureMoveView;
class GameplayStaminaBarView;
class HoldToRevealHandler;
class RefereeMessageVFX;

// The band on top of a match's screen: names, trophies, scores, who serves, stamina; the banner of a match
// point, and the button to give up.
class GameplayScoresView : public core::Behaviour, public IStaminaView {
 public:
  static constexpr float BandHeight = 300;
  static GameplayScoresView& Create(core::Transform& parent);

  struct Player {
    std::string Name;
    ShownChampion Champion;
    int32_t Trophies = 0;
    bool IsOnGrandTour = false;
    std::optional<match::ClubNameAndBadge> Club;
  };
  void Setup(const Player& home, const Player& visitor);
  // Swaps the colours of the two sides, for matches in which each team has its own colour.
  void SwapPlayersColors(bool swapped);
  void SetupScore(const std::string& homeScore, const std::string& visitorScore);
  void SetService(bool isHome);
  void SetupForfeitButton(std::function<void()> forfeitCallback);

  void ShowScores() { SetScoresVisible(true); }
  void HideScores() { SetScoresVisible(false); }
  void ShowTrophies() { SetTrophiesVisible(true); }
  void HideTrophies() { SetTrophiesVisible(false); }
  void HideForfeit();
  float TopHudScreenHeightRatio() const;

  void Show2ndServeMessage();
  // These appear once the last point's score has been shown.
  void ShowMatchPointMessage(bool fromPlayer);
  void ShowDeuceMessage();
  void OnScoreChangeEnd();

  // While the player holds the opponent's name, or the upper button of a gamepad, the stats of both players
  // are shown. Afterwards, `onStatsHeld` gets the number of seconds.
  void SetupOpponentStatsOnHold(const ui::ItemAttributes& player, const ui::ItemAttributes& opponent,
                                float slowdownFactor, std::function<void(float)> onStatsHeld);

  void PlayEnterAnimation();
  void HideEquipmentNames();

  // Below the stamina
  GameplayEquipmentView& EquipmentOf(bool isHome) const { return *_sides[isHome ? 0 : 1].equipment; }
  GameplaySignatureMoveView& SignatureMoveViewOf(bool isHome) const {
    return *_sides[isHome ? 0 : 1].signatureMove;
  }
  GameplayCharacterSkillsHUDView& CharacterSkillsViewOf(bool isHome) const {
    return *_sides[isHome ? 0 : 1].characterSkills;
  }

  void SetupHome(float maxStamina, float buffMultiplier, float rallyStamina) override;
  void SetHomeStamina(float homeStamina, float energyDrinkStamina) override;
  void SetHomeHandicap() override;
  void SetupHomeFreeze(bool shouldPlay, bool isActive) override;
  void SetupAway(float maxStamina, float buffMultiplier, float rallyStamina) override;
  void SetAwayStamina(float awayStamina, float energyDrinkStamina) override;
  void SetAwayHandicap() override;
  void SetupAwayFreeze(bool shouldPlay, bool isActive) override;

 protected:
  void Update() override;

 private:
  struct Side {
    core::Ref<ui::RectTransform> band, trophies;
    core::Ref<ui::Text> name, trophyCount, score;
    core::Ref<ui::Image> plate, trophyIcon, serveDot;
    core::Ref<GameplayStaminaBarView> stamina;
    core::Ref<GameplaySignatureMoveView> signatureMove;
    core::Ref<GameplayCharacterSkillsHUDView> characterSkills;
    core::Ref<GameplayEquipmentView> equipment;
  };
  Side CreateSide(bool isVisitor);
  const ui::theme::Tone& ToneOf(bool isHome) const;
  void CreateBanner();
  void Announce(std::string_view textKey, const core::Color& light, const core::Color& dark);
  void SetScoresVisible(bool visible);
  void SetTrophiesVisible(bool visible);
  void OnForfeit();

  std::array<Side, 2> _sides;   // home, visitor
  core::Ref<ui::Image> _shade;  // behind both sides
  core::Ref<ui::Button> _forfeitButton;
  core::Ref<ui::RectTransform> _banner;
  core::Ref<ui::Image> _bannerStrip;
  core::Ref<ui::Text> _bannerText;
  core::Ref<RefereeMessageVFX> _refereeMessage;
  core::Ref<ui::PanelCompareStatsView> _opponentStatsCompare;
  core::Ref<HoldToRevealHandler> _opponentStatsHold;
  std::function<void()> _onForfeit;
  bool _shouldAnnounceMatchPoint = false, _swapPlayersColors = false, _isHeldByGamepad = false;
};

}  // namespace presentation
