#pragma once

#include "engine/core/enumeration.h"
#include "ui/framework/view_controller.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;

ENUM(WidgetState, int32_t, None, Last24Hours, CanPlay)

// A tile of the home screen for an event that will end: what it is, what to do there, how long it goes on.
class WidgetView : public RegularView {
 public:
  static constexpr core::Vector2 Size{230, 250};
  struct StateCustomization {
    std::string_view LabelLocalizationKey;
    const theme::Tone* TagColor;
    std::string_view Icon;
  };
  // Indexed by WidgetState.
  using Customizations = std::array<StateCustomization, core::MemberCount<WidgetState>()>;
  static WidgetView& Create(theme::Parent parent, std::string name, const Customizations& customizations);

  core::Event<> Clicked;

  void SetState(WidgetState state);
  void SetTimer(int64_t timeToEnd);                                 // seconds
  void TransitionExit(std::function<void()> onComplete = nullptr);  // the tile shrinks away

 private:
  Customizations _customizations;
  core::Ref<Image> _tile, _eventImage;
  core::Ref<Text> _labelText, _dateCountdown;
};

// The base for the tiles' controllers. Each event's own controller provides the event's state.
class WidgetViewController : public ViewControllerImplementation<WidgetView> {
 public:
  WidgetViewController(WidgetView& view, core::Transform& parent);

 protected:
  virtual bool IsEventVisible() const = 0;
  virtual WidgetState GetEventState() const = 0;
  virtual int64_t SecondsToEnd() const = 0;
  virtual void OnClick() = 0;

  void Present() override;

 private:
  void Click() { OnClick(); }
};

}  // namespace ui
