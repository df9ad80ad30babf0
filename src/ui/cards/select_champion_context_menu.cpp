/*
 * Builds a screen-wide backdrop with a copy of the touched card and two buttons below it, then
 * fits them to one champion. Create wires the touches to the view's events and leaves the view
 * hidden. Setup has to run before Show, as it stores the id that the events send and moves the
 * menu over the card. Nothing here hides the view after a touch; that is left to whoever listens.
 */
#include "ui/cards/select_champion_context_menu.h"

#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

constexpr float kButtonHeight = 110, kGap = 20;

SelectChampionContextMenuView& SelectChampionContextMenuView::Create(theme::Parent screen) {
  Image& shade = theme::CreatePanel(screen, {}, theme::Backdrop);
  shade.GetRect().Fill();
  shade.GetObject().name = "SelectChampionContextMenuView";
  auto& view = shade.GetObject().Add<SelectChampionContextMenuView>();
  shade.GetObject().Add<Button>().Clicked.Add<&SelectChampionContextMenuView::Closed>(&view);

  RectTransform& menu = RectTransform::Create("menu", &shade.GetTransform());
  view._menu = &menu;
  view._cloneCard = &ItemCardView::Create(menu);
  const auto button = [&](const char* name, const char* key, const theme::ButtonStyle& style,
                          int row) -> AnimatedButton& {
    AnimatedButton& made = CreateTextButton(menu, name, key, style);
    // Measured from the menu's lower edge to the button's middle: row 0 lies 20 + 55 = 75 below
    // it, row 1 130 further, at 205.
    const float below = float(row) * (kButtonHeight + kGap) + kGap + kButtonHeight / 2;
    return theme::Pin(made, {0.5f, 0}, {0, -below}, {CardView::Size.x, kButtonHeight});
  };
  view._selectButton = &button("Select", "champion_menu_select", theme::ButtonStyle::Green, 0);
  view._selectButton->Clicked.Add<&SelectChampionContextMenuView::OnSelect>(&view);
  button("Equip", "champion_menu_equip", theme::ButtonStyle::Blue, 1)
      .Clicked.Add<&SelectChampionContextMenuView::OnEquip>(&view);
  view.Hide();
  return view;
}

void SelectChampionContextMenuView::Setup(std::string itemId, ItemCardInfo card, const ItemCardView& clicked,
                                          bool isSelected) {
  _itemId = std::move(itemId);
  // A champion that is already selected doesn't count as new, whatever the caller passed.
  card.IsNew &= !isSelected;
  card.IsEquipped = isSelected;
  _cloneCard->Setup(ItemCardKind::Champion, std::move(card));
  _selectButton->SetInteractable(!isSelected);

  // The copy lies on the touched card, but high enough for the buttons to fit on the screen.
  const RectTransform& original = theme::RectOf(clicked);
  _menu->SetSize(original.Size());
  theme::RectOf(*_cloneCard).Fill();
  core::Vector3 place = original.Position();
  // Half the card plus 280 for the buttons. The lower button ends 260 below the card, so 20 stay
  // free above the edge of the safe area.
  const float height = original.WorldRect().height / 2 + 2 * (kButtonHeight + kGap) + kGap;
  place.y = std::max(place.y, Canvas::SafeArea().y + height);
  _menu->SetPosition(place);
}

}  // namespace ui
