#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/event.h"
#include "ui/theme/widgets.h"

namespace ui {

struct LocalizedString;
struct Pointer;

// A speech bubble with a short text, over the widget that it explains. A touch anywhere else closes and
// destroys it.
//
//   TooltipView& tooltip = TooltipView::Create(*_infoButton);
//   tooltip.Setup(Localizer::Localize("wildcard_cap_inventory_full_info"));
//   tooltip.Show();
class TooltipView : public core::Behaviour {
 public:
  static TooltipView& Create(theme::Parent explained, float width = 560);
  // For widgets in a list, which would cut the tooltip off at its edges: creates it on `screen` instead.
  static TooltipView& CreateOutside(theme::Parent screen, const core::Transform& explained,
                                    float width = 560);

  void OpenDownwards();  // below the widget, for one at the screen's upper edge

  core::Event<> Hidden;  // raised before the tooltip is destroyed

  void Setup(const LocalizedString& text);
  void SetupHeader(std::shared_ptr<Sprite> icon, const theme::Tone& tone, const LocalizedString& name);
  RectTransform& Bubble() const { return theme::RectOf(*_tooltip); }  // to add more than text
  struct Choice {
    const char* TextKey;
    std::function<void()> Choose;
  };
  void AddChoices(std::span<const Choice> choices);  // a button for each
  void AddIgnoreTouch(core::Transform& transform) { _ignoreTouch.emplace_back(&transform); }

  void Show(std::function<void()> callback = nullptr);
  void Hide();

 private:
  void OnPressed(const Pointer& pointer);
  void KeepOnScreen();

  core::Ref<Image> _tooltip, _header, _arrow;
  core::Ref<Text> _tooltipText;
  std::vector<core::Ref<core::Transform>> _ignoreTouch;
  bool _isMoving = false;
};

}  // namespace ui
