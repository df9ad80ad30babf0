/*
 * Shows an inventory as a heading with a count above a scrolling collection of cards, each with a
 * button that unfolds over its lower edge. ItemListView makes one cell as a template for its
 * CollectionView, which asks for the contents of a cell through SetupCell. That passes the cell to
 * the callback given to Setup, which is where the cell gets its item. Clicks leave the cell as
 * events that carry the item's id.
 */
#include "ui/cards/item_list_view.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using theme::ButtonStyle;

ItemViewCell& ItemViewCell::Create(theme::Parent parent) {
  constexpr float buttonHeight = 96;
  RectTransform& rect = RectTransform::Create("ItemViewCell", &parent.transform);
  rect.SetSize(Size);
  auto& cell = rect.GetObject().Add<ItemViewCell>();
  // The height follows from the proportions of ItemCardView, so the card isn't distorted at this
  // width.
  cell._card = &ItemCardView::Create(rect, {Size.x, Size.x * ItemCardView::Size.y / ItemCardView::Size.x});
  cell._buttons = &RectTransform::Create("Buttons", &rect);
  cell._buttons->SetAnchors({0, 0}, {1, 0});
  // Fold scales the height around this pivot, so the buttons grow upwards from the lower edge.
  cell._buttons->SetPivot({0.5f, 0});
  cell._buttons->SetOffsets({4, 8}, {-4, 8 + buttonHeight});
  cell._infoButton = &CreateTextButton(*cell._buttons, "Info", "");
  cell._upgradeButton = &CreateTextButton(*cell._buttons, "Upgrade", "", ButtonStyle::Green);
  // Both buttons fill the same place, so only one may be active at a time. ShowUpgradeButton and
  // HideUpgradeButton see to that.
  for (const auto& button : {cell._infoButton, cell._upgradeButton}) {
    theme::RectOf(*button).Fill();
    theme::CaptionOf(*button).SetSize(42);
  }
  theme::CaptionOf(*cell._infoButton).SetText("<sprite name=\"info\">");
  return cell;
}

void ItemViewCell::OnCloned(const core::Copies& copies) {
  copies.Follow(_card);
  copies.Follow(_buttons);
  copies.Follow(_infoButton);
  copies.Follow(_upgradeButton);
}

void ItemViewCell::Setup(ItemCardKind kind, std::string itemId, ItemCardInfo card) {
  // The handlers are bound to this very cell, so they are added at its first setup and not in
  // Create, which makes the template. The check keeps later setups from adding them again, which
  // would report one click twice.
  for (const auto& button : {_infoButton, _upgradeButton})
    if (!button->Clicked.HasHandlers()) button->Clicked.Add<&ItemViewCell::OnInfo>(this);
  _itemId = std::move(itemId);
  _card->Setup(kind, std::move(card));
  // The cell may have shown another item before, so it goes back to the info button and folds at
  // once, without animation.
  HideUpgradeButton();
  _isExpanded = false;
  Fold(0, 0);
}

void ItemViewCell::SetupUnlocked(std::string itemId, ItemCardInfo card, bool isDeck) {
  // Has to be read before the next line clears the flag.
  const bool reportsItem = isDeck && card.IsEquipped;
  card.IsEquipped &= !isDeck;  // in a deck, every card is equipped
  Setup(ItemCardKind::DeckInternal, std::move(itemId), std::move(card));
  _card->SetupClickCallback([this, reportsItem] {
    // Passes a copy of the id, because a handler may set up this cell again and so overwrite
    // _itemId while the id is in use.
    if (reportsItem) return ItemClicked(std::string(_itemId), *this);
    OnInfo();
  });
}

void ItemViewCell::SetupInventoryLocked(std::string itemId, ItemCardInfo card) {
  Setup(ItemCardKind::DeckInternalLocked, std::move(itemId), std::move(card));
}

// A price that the player can't pay only turns red. The button still works and, like the info
// button, raises InfoClicked.
void ItemViewCell::ShowUpgradeButton(int32_t softCurrencyCost, bool hasEnoughSoftCurrency) {
  Text& price = theme::CaptionOf(*_upgradeButton);
  price.SetText("<sprite name=\"coin\"> " + core::FormatNumber(softCurrencyCost, "N0"));
  price.look.fill = hasEnoughSoftCurrency ? core::Color::White : theme::Tone::Red.light;
  _upgradeButton->GetObject().SetActive(true);
  _infoButton->GetObject().SetActive(false);
}

void ItemViewCell::HideUpgradeButton() {
  _upgradeButton->GetObject().SetActive(false);
  _infoButton->GetObject().SetActive(true);
}

void ItemViewCell::UnfoldButtons() {
  _isExpanded = true;
  Fold(1, 0.2f);
}
void ItemViewCell::FoldButtons() {
  _isExpanded = false;
  Fold(0, 0.2f);
}

void ItemViewCell::Fold(float height, float seconds) {
  core::SceneObject& buttons = _buttons->GetObject();
  // An earlier fold that is still running would otherwise hide the buttons at its end, even if
  // they have been unfolded since.
  core::Tween::KillAll(*_buttons);
  // Buttons that fold with an animation stay active until it ends, so that they can be seen
  // shrinking. Fold(0, 0) hides them straight away.
  buttons.SetActive(height > 0 || seconds > 0);
  if (seconds == 0) return _buttons->SetLocalScale({1, height, 1});
  core::TweenLocalScale(*_buttons, {1, height, 1}, seconds).OnEnd([&buttons, height] {
    buttons.SetActive(height > 0);
  });
}

ItemListView& ItemListView::Create(theme::Parent parent) {
  constexpr float head = 104, gap = 24;
  RectTransform& rect = RectTransform::Create("ItemListView", &parent.transform);
  auto& view = rect.GetObject().Add<ItemListView>();
  Image& heading = theme::CreateHeading(rect, "", theme::Tone::Blue);
  heading.GetRect().SetAnchors({0, 1}, {1, 1});
  heading.GetRect().SetOffsets({0, -head}, {0, 0});
  view._name = &theme::CaptionOf(heading);
  view._quantity = &theme::CreateText(heading, "", theme::Strong(core::Color::White, 46).At(Align::Right));
  view._quantity->GetRect().Fill(0, 0, 36, 0);
  view._scroller = &CollectionView::Create(rect);
  view._scroller->GetScroll().GetRect().Fill(0, 0, 0, head + gap);
  view._scroller->GetScroll().spacing = gap;
  view._scroller->CellSize = ItemViewCell::Size;
  view._scroller->Delegate = &view;
  view._scroller->SetTemplate(ItemViewCell::Create(rect).GetObject());
  return view;
}

// Keeps the callback for cells that are filled later, so what it refers to must live until the
// next Setup or the end of the view.
void ItemListView::Setup(const LocalizedString& name, int32_t itemsOwned, int32_t itemsCount,
                         CellForItemAtIndex setupCell) {
  Localizer::ApplyLocalization(_name.Get(), name);
  _quantity->SetText(std::to_string(itemsOwned) + "/" + std::to_string(itemsCount));
  _itemsCount = itemsCount;
  _setupCell = std::move(setupCell);
  // Comes last, because reloading relies on the new count and the new callback.
  _scroller->ReloadData();
}

void ItemListView::SetupCell(CollectionView&, core::SceneObject& cell, int index) {
  _setupCell(*cell.Get<ItemViewCell>(), index);
}

}  // namespace ui
