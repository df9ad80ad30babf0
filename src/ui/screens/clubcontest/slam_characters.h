#pragma once

#include "assets/factories/item_assets.h"
#include "foundation/time/update_rate_limiter.h"
#include "ui/cards/item_attribute_data.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class DeckPowerButton;
class DeckStatsView;

// A place of the slam's line-up, as screens show it.
struct SlamPlace {
  LocalizedString Name;
  std::shared_ptr<Sprite> Picture;  // null: nobody plays there
  ui::Fill Fill;                    // behind the champion
  int32_t Level = 0;
  bool IsActive = false, IsResting = false;
  float Opacity = 1;
  core::Color Border = core::Color::White;
  assets::CharacterClubSlamData Layout;  // where operators want the champion to stand
};

class ClubSlamCharacterBarCharacterView : public AnimatedButton {
 public:
  static constexpr core::Vector2 Size{243, 356};
  static ClubSlamCharacterBarCharacterView& Create(theme::Parent parent);

  void Setup(const SlamPlace& place);  // before that, nothing shows

 private:
  core::Ref<Image> _card, _portrait, _plate, _tag;
  core::Ref<core::SceneObject> _filled, _empty;
  core::Ref<Text> _caption, _level, _resting;
};

// The champions who play the slam, one for each court, and the time until those who have played are rested.
class ClubSlamCharacterBarView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1045, 356};
  static ClubSlamCharacterBarView& Create(theme::Parent parent);

  core::Event<int32_t> CharacterClicked;
  core::Event<> Ticked;  // raised each second, as a champion may be rested by now

  void Setup(std::span<const SlamPlace> places, int64_t secondsOfRest);  // 0: nobody rests
  void ToggleClicks(bool enabled);

 protected:
  void Update() override;

 private:
  std::vector<core::Ref<ClubSlamCharacterBarCharacterView>> _characters;
  core::Ref<Image> _timeLeft;
  foundation::UpdateRateLimiter _ticks{1};
};

// The champion who plays next, with the stats of their current deck.
struct SlamCharacter {
  SlamPlace Place;
  int32_t Power = 0;
  std::optional<int32_t> MoveLevel;  // of the signature move; none: no move
  int64_t RestSecondsLeft = 0;
  ItemAttributes Attributes;
  float SlowdownFactor = 1;
};

class CharacterDetailsView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1045, 564};
  static CharacterDetailsView& Create(theme::Parent parent);

  void Setup(const SlamCharacter& character);

 private:
  core::Ref<Image> _card, _portrait, _move, _rest;
  core::Ref<Text> _name;
  core::Ref<DeckPowerButton> _power;
  core::Ref<DeckStatsView> _stats;
};

}  // namespace ui
