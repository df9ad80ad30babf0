#pragma once

#include "engine/core/cancel.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;
class PlayerNameWithBadgeView;

// A player's picture in a frame, whose colour marks subscribers. A placeholder shows until the picture has
// loaded.
class PlayerPictureView : public core::Behaviour {
 public:
  CLONEABLE(PlayerPictureView)
  PlayerPictureView() = default;
  PlayerPictureView(const PlayerPictureView& other) : Behaviour(other) {}
  static PlayerPictureView& Create(theme::Parent parent, float size = 132);

  // Without a picture of their own, players are shown as their champion, if known, or as a face chosen by
  // their name.
  void Setup(const Services& services, const std::string& pictureUrl, int32_t vipTier = 0,
             std::string_view championId = {}, std::string_view name = {});
  void SetupPlayer(const Services& services);  // for the player of this device

 protected:
  void OnDestroy() override { _loading.Cancel(); }

 private:
  core::CancelSource _loading;
};

struct PlayerRowInfo {
  int32_t Place = 0;  // 0: not in a ranking
  std::string Name, PictureUrl;
  int32_t VipTier = 0;
  LocalizedString Details;                  // below the name
  std::optional<core::Color> DetailsColor;  // unset: like the name
  std::string Score, Change;                // on the right
  float Room = 0;                           // for something else on the right
  bool IsPlayer = false;                    // the player of this device: in gold
};

// A player in a list: of rankings, clubs, friends. It can be a CollectionView's template.
//
//   PlayerRowView& row = PlayerRowView::Create(list);
//   row.Setup(_services, {.Place = 3, .Name = member.Name, .Score = std::to_string(member.Trophies)});
class PlayerRowView : public core::Behaviour {
 public:
  CLONEABLE(PlayerRowView)
  PlayerRowView() = default;
  PlayerRowView(const PlayerRowView& other) : Behaviour(other), _parts(other._parts) {}
  static constexpr float Height = 104;
  static PlayerRowView& Create(theme::Parent parent);

  core::Event<> Clicked;  // a touch anywhere but on its buttons

  void Setup(const Services& services, const PlayerRowInfo& player);
  // Holds buttons, starting at the right edge. They take the place of score and change.
  core::Transform& Buttons() const { return *_parts.buttons; }
  void SetButtonsApart();  // if one of them takes effect at once and can't be undone

 protected:
  void Awake() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  struct Parts {
    core::Ref<Image> place, change;
    core::Ref<PlayerPictureView> picture;
    core::Ref<PlayerNameWithBadgeView> name;
    core::Ref<Text> details, score;
    core::Ref<core::Transform> buttons;
  };
  Parts _parts;
};

}  // namespace ui
