/*
 * Makes tab buttons whose look comes from a Toggle that takes no input itself. A click only raises
 * an event; the look changes when the screen answers with SetSelected.
 */
#include "ui/kit/tab_bar.h"

#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

TabBarItemView& TabBarItemView::Create(core::Transform& parent, const LocalizedString& name) {
  Toggle& look = theme::CreateTab(parent, "");
  look.SetInteractable(false);  // the screen decides which tab is on
  Localizer::ApplyLocalization(&theme::CaptionOf(look), name);
  auto& item = look.GetObject().Add<TabBarItemView>();
  item._look = &look;
  return item;
}

TabBarItemView& TabBarItemView::Create(core::Transform& bar, const LocalizedString& name, int32_t index,
                                       core::Event<int32_t>& clicked) {
  TabBarItemView& item = Create(bar, name);
  item.GetObject().name = "Tab" + std::to_string(index);
  theme::RectOf(item).SetHints({.flexible = {1, -1}});
  // The event is held by reference and must outlive the button's subscription.
  item.Own(item.Clicked.Add([index, &clicked] { clicked(index); }));
  return item;
}

void TabBarItemView::SetSelected(bool selected) {
  if (!_disabled) _look->SetOn(selected);
}

void TabBarItemView::SetDisabled() {
  // Has to come before the flag is set, as SetSelected does nothing afterwards.
  SetSelected(false);
  SetInteractable(false);
  // Ends running tweens now, so that they can't paint over the grey.
  core::Tween::CompleteAll(*_look);
  _disabled = true;
  // Applies the grey at once; later activations apply it again.
  OnEnable();
}

// Runs after the Toggle's own OnEnable, whose colours this replaces.
void TabBarItemView::OnEnable() {
  if (!_disabled) return;
  GetObject().Get<Image>()->surface.fill = theme::Rgb(0x6B7691, 0.45f);
  theme::CaptionOf(*this).look.fill = theme::Pale.WithAlpha(0.45f);
}

}  // namespace ui
