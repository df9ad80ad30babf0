#pragma once

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "metagame/clubs/cheer_up_bags.h"
#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace foundation {
class IClock;
}

namespace ui {

class AnimatedButton;
struct LocalizedString;

// The age of a message, such as "3h 5m ago". It stays up to date while it shows.
class MessageAgeView : public core::Behaviour {
 public:
  static MessageAgeView& Create(theme::Parent parent, const theme::Lettering& lettering);

  void Setup(std::shared_ptr<const foundation::IClock> clock, int64_t unixSeconds);

 protected:
  void Update() override;

 private:
  void Show();

  std::shared_ptr<const foundation::IClock> _clock;
  int64_t _time = 0;
  float _sinceShown = 0;
};

// A member's request for cheers. Each cheer shortens the wait for their bag.
class CheerUpRequestCellView : public core::Behaviour {
 public:
  static constexpr float Height = 272;
  static CheerUpRequestCellView& Create(theme::Parent parent);  // fills the parent

  core::Event<const std::string&, core::Vector2>
      CheerUpClicked;  // the request's id, and the place from where coins will fly

  // Can be called again for the same request, to show what has changed.
  void Setup(const Services& services, const metagame::CheerUpRequestFullInfo& request);
  void DisableCheerUpButton();
  void TransitionEnter(float delay);

 private:
  void ShowStatus(const metagame::CheerUpRequestFullInfo& request, int32_t mostCheers, bool isOwn);
  void OnCheerUp();

  std::string _requestId;
  core::Ref<Text> _message, _bagLabel, _received, _completed;
  core::Ref<MessageAgeView> _age;
  core::Ref<Image> _bag;
  core::Ref<Bar> _progress;
  core::Ref<AnimatedButton> _cheerUpButton;
  std::optional<assets::SpritePromiseImageWrapper> _bagPicture;
};

// The progress of the player's own request.
class OwnCheerUpRequestView : public core::Behaviour {
 public:
  static OwnCheerUpRequestView& Create(theme::Parent parent);

  void SetupView(const Services& services, const metagame::CheerUpRequestFullInfo& request);

 private:
  core::Ref<Text> _bagLabel, _status, _received;
  core::Ref<Image> _bag;
  core::Ref<Bar> _progress;
  std::optional<assets::SpritePromiseImageWrapper> _bagPicture;
};

}  // namespace ui
