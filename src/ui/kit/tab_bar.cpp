#include "ui/kit/tab_bar.h"

#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

TabBarItemView& TabBarItemView::Create(core::Transform& parent, const LocalizedString& name) {
  Toggle& look = theme::CreateTab(parent, "");
  look.SetInteractable(false);  // the screen decides which one is on
  Localizer::ApplyLocalization(&theme::CaptionOf(look), name);
  auto& item = look.GetObject().Add<TabBarItemView>();
  item._look = &look;
  return item;
}

void TabBarItemView::SetSelected(bool selected) { _look->SetOn(selected); }

}  // namespace ui
