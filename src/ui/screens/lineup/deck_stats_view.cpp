/*
 * Builds two glass panels of equal size: one lists attributes with values and bars, the other
 * offers level caps as buttons. Create makes the fixed parts, and the setup methods fill in the
 * data and can be called again. Both attribute setups end in Show, which takes rows from a growing
 * pool through RowAt and hides those left over. The level menu keeps no pool and rebuilds its
 * buttons each time. Taps on close and level buttons leave the panels as events.
 */
#include "ui/screens/lineup/deck_stats_view.h"

#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "ui/cards/attribute_views.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using core::Color;

namespace {

// Rows start 6 below the top, so six of them end at 6 + 6 * 92 = 558, just inside the panel's
// height of 564.
constexpr float kRowHeight = 92, kWords = 90, kEdge = 18;

Image& CreateGlass(theme::Parent parent, std::string name) {
  Image& glass = theme::CreatePanel(parent, DeckStatsView::Size, theme::DarkPanel);
  glass.GetObject().name = std::move(name);
  return glass;
}

// Needs an Image on the view's own object, which holds because both views are added to the object
// that CreateGlass returns. Note the order: the fill takes light before dark, and main goes to the
// border.
void Dye(const core::Behaviour& view, Color main, Color dark, Color light) {
  Surface& glass = view.GetObject().Get<Image>()->surface;
  glass.fill = {light, dark};
  glass.Border(6, main);
}

AnimatedButton& CreateClose(Image& glass) {
  auto& close = theme::CreateCloseButton<AnimatedButton>(glass);
  close.GetObject().name = "Close";
  theme::RectOf(close).SetOffset({44, -14});  // beside the values
  return close;
}

}  // namespace

DeckStatsView& DeckStatsView::Create(theme::Parent parent) {
  auto& view = CreateGlass(parent, "DeckStatsView").GetObject().Add<DeckStatsView>();
  AnimatedButton& close = CreateClose(*view.GetObject().Get<Image>());
  close.Clicked.Add<&DeckStatsView::CloseClicked>(&view);
  view._closeButton = &close.GetObject();
  // Hidden until ShowCloseButton(true), unlike the close button of LevelCapMenu, which is visible
  // from the start.
  view._closeButton->SetActive(false);
  return view;
}

// Appends at most one row, so index must not exceed the current number of rows. Show keeps to this
// by asking for 0, 1, 2 and so on.
DeckStatsView::Row& DeckStatsView::RowAt(size_t index) {
  if (index < _rows.size()) return _rows[index];
  // The click handler below keeps a reference to this row. A deque leaves references to its
  // elements valid when it grows at the end; a vector could move them.
  Row& row = _rows.emplace_back();
  RectTransform& line = RectTransform::Create("stat", &GetTransform());
  line.SetAnchors({0, 1}, {1, 1});
  // Offsets count downwards from the top edge: for index 2, top is 6 + 184 = 190 and the row spans
  // -282 to -190.
  const float top = 6 + kRowHeight * float(index);
  line.SetOffsets({0, -top - kRowHeight}, {0, -top});
  line.SetAsFirst();  // behind the close button
  row.icon = &theme::Pin(CreateAttributeIcon(line, 60), {0, 0.5f}, {46, 0}, {60, 60});
  row.name = &theme::CreateText(line, "", theme::Plain(Color::White, 32).At(Align::Left));
  // The name has only 336 - 90 - 100 = 146 units of width, and its length depends on the language.
  TextStyle narrow = row.name->Style();
  narrow.leastScale = 0.6f;
  narrow.wrap = TextStyle::Wrap::Late;
  row.name->SetStyle(narrow);
  row.name->GetRect().Fill(kWords, 38, 100, 6);
  row.value = &theme::CreateText(line, "", theme::Strong(Color::White, 42).At(Align::Right));
  row.value->GetRect().Fill(200, 36, kEdge, 4);
  row.uncapped = &theme::CreateText(line, "", theme::Strong(theme::Pale, 26).At(Align::Right));
  row.uncapped->GetRect().Fill(200, 4, kEdge, 54);
  row.bar = &theme::CreateProgressBar(line);
  row.bar->GetRect().SetAnchors({0, 0}, {1, 0});
  row.bar->track = Surface(Color::White.WithAlpha(0.2f), 100);
  row.bar->full.reset();
  row.bar->inset = 0;

  auto& touch = line.GetObject().Add<TouchArea>();
  touch.GetObject().Add<Button>();
  const bool opensDownwards = index < 3;  // there is no room above these rows
  // Reads the attribute at the time of the tap, so a reused row explains what it shows now.
  Own(line.GetObject().Get<Button>()->Clicked.Add([this, &row, opensDownwards] {
    if (row.attribute) ExplainAttribute(*row.icon, *row.attribute, GetTransform(), opensDownwards);
  }));
  return row;
}

void DeckStatsView::SetupAttributes(const ItemAttributes& attributes, float slowdownFactor) {
  Show(attributes, nullptr, slowdownFactor);
}
void DeckStatsView::SetupCappedAttributes(const ItemAttributes& capped, const ItemAttributes& uncapped,
                                          float slowdownFactor) {
  Show(capped, &uncapped, slowdownFactor);
}

void DeckStatsView::SetColors(Color main, Color dark, Color light) { Dye(*this, main, dark, light); }

// Skipped attributes leave no gap, because rows are counted apart from i. If the second of three
// is irrelevant, i = 0 and i = 2 fill rows 0 and 1, and rows from 2 on are hidden. The uncapped
// list is read at the same i, so it must match the first list in order and length.
void DeckStatsView::Show(const ItemAttributes& attributes, const ItemAttributes* uncapped,
                         float slowdownFactor) {
  size_t shown = 0;
  for (size_t i = 0; i < attributes.size(); ++i) {
    const ItemAttributeData& attribute = attributes[i];
    if (!attribute.IsRelevantToDisplay()) continue;
    Row& row = RowAt(shown++);
    // A row keeps no reference to its line, so the line is reached as the icon's parent. An
    // earlier call with fewer attributes may have hidden it.
    row.icon->GetTransform().Parent()->GetObject().SetActive(true);
    row.attribute = attribute;
    ShowAttribute(*row.icon, attribute);
    Localizer::ApplyLocalization(row.name.Get(), attribute.Name);
    row.value->SetText(attribute.GetDisplayValue());
    row.bar->filling = Surface(attribute.Identifier.GetAttributeTone().dark, 100);
    row.bar->value = attribute.GetStartValueNormalizedBySlowdownFactor(slowdownFactor);
    // A reused row may still carry the mark of an earlier capped display.
    row.bar->previous.reset();
    if (uncapped) {
      row.bar->previous = uncapped->at(i).GetStartValueNormalizedBySlowdownFactor(slowdownFactor);
      row.uncapped->SetText("(" + uncapped->at(i).GetDisplayValue() + ")");
    }
    row.uncapped->GetObject().SetActive(uncapped != nullptr);
    // The bracketed value needs room on the right, so the bar shrinks from 336 - 90 - 18 = 228 to
    // 152 units.
    row.bar->GetRect().SetOffsets({kWords, 14}, {uncapped ? -kEdge - 76 : -kEdge, 30});
  }
  for (size_t i = shown; i < _rows.size(); ++i)
    _rows[i].icon->GetTransform().Parent()->GetObject().SetActive(false);
}

LevelCapMenu& LevelCapMenu::Create(theme::Parent parent) {
  Image& glass = CreateGlass(parent, "LevelCapMenu");
  auto& view = glass.GetObject().Add<LevelCapMenu>();
  Text& title = CreateLocalizedText(glass, "deck_power_label", theme::Plain(theme::Pale, 32).At(Align::Left));
  title.GetRect().SetAnchors({0, 1}, {1, 1});
  title.GetRect().SetOffsets({24, -56}, {-110, -12});
  view._powerValue = &theme::CreateText(glass, "", theme::Strong(theme::PaleGold, 52).At(Align::Left));
  view._powerValue->GetRect().SetAnchors({0, 1}, {1, 1});
  view._powerValue->GetRect().SetOffsets({24, -112}, {-110, -52});

  RectTransform& list = RectTransform::Create("Levels", &glass.GetTransform());
  // The list starts 128 below the top, which clears the power value that ends at 112.
  list.Fill(12, 12, 12, 128);
  const theme::ScrollColumn scroll = theme::CreateScrollColumn(list);
  RectTransform& grid = RectTransform::Create("Buttons", &scroll.content);
  grid.GetObject().Add<Grid>(GridStyle{.columns = 3, .cell = {0, 96}, .spacing = {8, 8}});
  view._buttonHolder = &grid;
  CreateClose(glass).Clicked.Add<&LevelCapMenu::CloseClicked>(&view);
  return view;
}

void LevelCapMenu::SetColors(Color main, Color dark, Color light) { Dye(*this, main, dark, light); }

void LevelCapMenu::Setup(std::span<const int32_t> levelCaps, int32_t deckPower) {
  _powerValue->SetText(core::FormatNumber(deckPower, "N0"));
  // Everything under the holder is removed, so it must contain nothing but level buttons.
  for (core::Transform& button : _buttonHolder->Children()) button.GetObject().Destroy();
  for (const int32_t level : levelCaps) {
    Image& ground = theme::CreatePanel(*_buttonHolder, {}, Surface(Color(0, 0, 0, 0.8f), 24));
    ground.GetObject().name = "Level" + std::to_string(level);
    Text& label = theme::CreateText(ground, "", theme::Strong(Color::White, 36));
    Localizer::ApplyLocalization(&label, "level_small_label", {level});
    auto& button = ground.GetObject().Add<AnimatedButton>();
    // The button owns the connection, so it goes away with the button on the next Setup. Owned by
    // the menu, connections would pile up.
    button.Own(button.Clicked.Add([this, level] { LevelSelected(level); }));
  }
}

}  // namespace ui
