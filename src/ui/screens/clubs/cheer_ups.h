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

// When something was said: "3h 5m ago". It stays true while it shows.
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

// A member waits for his bag. Each cheer makes that shorter.
class CheerUpRequestCellView : public core::Behaviour {
 public:
  static constexpr float Height = 272;
  static CheerUpRequestCellView& Create(theme::Parent parent);  // all over it

  core::Event<const std::string&, core::Vector2>
      CheerUpClicked;  // of a request, and from where coins will fly

  // Of the request that it shows already, it shows what is new.
  void Setup(const Services& services, const metagame::CheerUpRequestFullInfo& request);
  void DisableCheerUpButton();
  void TransitionEnter(float delay);

 private:
  void OnCheerUp();

  std::string _requestId;
  core::Ref<Text> _message, _bagLabel, _received, _completed;
  core::Ref<MessageAgeView> _age;
  core::Ref<Image> _bag;
  core::Ref<Bar> _progress;
  core::Ref<AnimatedButton> _cheerUpButton;
  std::optional<assets::SpritePromiseImageWrapper> _bagPicture;
};

// How the player's own bag does.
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
