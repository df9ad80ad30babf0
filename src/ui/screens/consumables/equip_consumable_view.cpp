/*
 * Lays out three sections in one scrolling column under a row of tabs, and keeps tabs and
 * scrolling in step. Create builds the fixed parts once; SetupSection then fills a section or
 * hides it, and SetupTabs has to follow, as it reads which sections are active. A touched tab
 * scrolls to its section, and scrolling by hand selects the tab of the section reached. Touches on
 * cards and buttons go out through callbacks and events.
 */
#include "ui/screens/consumables/equip_consumable_view.h"

#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "ui/cards/wildcards.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tab_bar.h"

namespace ui {

EquipConsumableView& EquipConsumableView::Create() {
  struct Look {
    std::string_view titleKey;
    const theme::Tone& tone;
  };
  // In the order of Section: the loop below uses one index for the look, the parts and the section
  // that a tab leads to. A new section needs an entry here at the same place.
  static const Look looks[] = {{"wildcards_popup_title", theme::Tone::Violet},
                               {"shop_section_boosters_title", theme::Tone::Orange},
                               {"shop_section_strings_title", theme::Tone::Blue}};
  constexpr float tabsHeight = theme::LeastTouch;

  auto& view = ScreenView::Create<EquipConsumableView>("EquipConsumableView");
  view._tabs = &RectTransform::Create("Tabs", &view.Content());
  view._tabs->SetAnchors({0, 1}, {1, 1});
  view._tabs->SetOffsets({theme::Margin, -tabsHeight}, {-theme::Margin, 0});
  view._tabs->GetObject().Add<Row>(StackStyle{.spacing = 16});

  RectTransform& rest = RectTransform::Create("Rest", &view.Content());
  // Keeps the scrolling part clear of the tab row, with a gap of 34.
  rest.Fill(0, 0, 0, tabsHeight + 34);
  const theme::ScrollColumn scroll = theme::CreateScrollColumn(rest);
  view._scroll = &scroll.view;
  view._content = &scroll.content;
  scroll.content.GetObject().Get<Column>()->SetStyle(
      {.spacing = 50, .padding = {theme::Margin, 80, theme::Margin, 10}, .stretch = true});
  scroll.view.Moved.Add<&EquipConsumableView::OnScrolled>(&view);

  for (size_t i = 0; i < view._sections.size(); ++i) {
    SectionParts& parts = view._sections[i];
    const LocalizedString title = Localizer::Localize(looks[i].titleKey);
    parts.Whole = &RectTransform::Create("Section", &scroll.content);
    parts.Whole->GetObject().Add<Column>(StackStyle{.spacing = 30, .stretch = true});
    parts.Heading = &theme::CreateHeading(*parts.Whole, "", looks[i].tone);
    Localizer::ApplyLocalization(&theme::CaptionOf(*parts.Heading), title);
    parts.Cards = &RectTransform::Create("Cards", parts.Whole.Get());
    parts.Cards->GetObject().Add<Grid>(
        GridStyle{.columns = 3, .cell = ConsumableCardView::Size, .spacing = {20, 30}});
    parts.Tab = &TabBarItemView::Create(*view._tabs, title);
    theme::RectOf(*parts.Tab).SetHints({.flexible = {1, -1}});
    // The tab is selected here because an animated ScrollToSection leaves that to its caller.
    parts.Tab->Own(parts.Tab->Clicked.Add([&view, section = Section(i)] {
      view.SelectTab(view.PartsOf(section));
      view.ScrollToSection(section, /*animate=*/true);
    }));
    parts.Whole->GetObject().SetActive(false);
  }

  // Both buttons sit on the heading of their section, so they disappear with it whatever their own
  // state is.
  view._capInfoButton =
      &theme::Pin(theme::CreateIconButton<AnimatedButton>(*view.PartsOf(Section::Wildcards).Heading, "info"),
                  {1, 0.5f}, {-60, 0}, {96, 96});
  view._capInfoButton->GetObject().name = "WildcardCapInfo";
  view._capInfoButton->Clicked.Add<&EquipConsumableView::WildcardCapInfoClicked>(&view);
  view._wildcardButton = &theme::Pin(WildcardButtonView::Create(*view.PartsOf(Section::Strings).Heading),
                                     {1, 0.5f}, {-90, 0}, {150, 116});
  view._wildcardButton->Clicked.Add<&EquipConsumableView::WildcardsClicked>(&view);
  // Stays hidden unless a capped wildcard turns up. A controller without a wildcard section relies
  // on this, as it doesn't set the button at all.
  view.SetupWildcardInventoryInfo(false);
  view.SetupWildcard({});
  return view;
}

void EquipConsumableView::SetupSection(Section section, std::vector<Card> cards) {
  SectionParts& parts = PartsOf(section);
  // Card views are added but not removed. After 5 cards, a call with 3 reuses the first three and
  // hides the other two until they are needed again.
  while (parts.Views.size() < cards.size())
    parts.Views.emplace_back(&ConsumableCardView::Create(*parts.Cards));
  for (size_t i = 0; i < parts.Views.size(); ++i) {
    ConsumableCardView& view = *parts.Views[i];
    view.GetObject().SetActive(i < cards.size());
    if (i >= cards.size()) continue;
    // The name is read before Info is moved into the card.
    view.GetObject().name = cards[i].Info.Id;
    view.Setup(cards[i].Kind, std::move(cards[i].Info));
    if (cards[i].Locked) view.SetupLockedCard(*cards[i].Locked);
    // Set even when it is empty, so a reused view doesn't keep the action of the card it showed
    // before.
    view.SetupClickCallback(std::move(cards[i].Clicked));
  }
  parts.Whole->GetObject().SetActive(!cards.empty());
}

void EquipConsumableView::SetupTabs() {
  int shown = 0;
  const SectionParts* first = nullptr;
  for (const SectionParts& parts : _sections) {
    // Asks for the section's own flag, so the result doesn't depend on whether the screen is
    // showing yet.
    const bool isShown = parts.Whole->GetObject().IsActiveSelf();
    parts.Tab->GetObject().SetActive(isShown);
    if (isShown && shown++ == 0) first = &parts;
  }
  // A single tab would lead nowhere, so the row needs at least two sections.
  _tabs->GetObject().SetActive(shown > 1);
  if (first) SelectTab(*first);
}

void EquipConsumableView::SetupWildcard(const CurrencyInfo& wildcards) {
  _wildcardButton->GetObject().SetActive(wildcards.IsVisible);
  _wildcardButton->Setup(/*canUseGems=*/false);
  _wildcardButton->Amount(wildcards.Amount, wildcards.AvailableToBuy, /*showText=*/true);
  // With no wildcards left the button changes its look but can still be visible.
  _wildcardButton->SetEnabledLook(wildcards.Amount > 0);
}

void EquipConsumableView::SetupWildcardInventoryInfo(bool isShown) {
  _capInfoButton->GetObject().SetActive(isShown);
}

void EquipConsumableView::PlayCardsPopUpAnimation(float delay) {
  for (const auto& card : PartsOf(Section::Strings).Views) {
    // Spare views are skipped without using up a delay: from 0.1, the cards that show start at
    // 0.1, 0.13, 0.16 and so on.
    if (!card->GetObject().IsActiveSelf()) continue;
    card->TransitionEnter(delay);
    delay += 0.03f;
  }
}

float EquipConsumableView::OffsetFromTop(const SectionParts& section) const {
  // The distance from the content's top edge down to the section's, with y pointing up. With the
  // content's top at 0 and a section at y -600 whose own top is at 50, it is 0 + 600 - 50 = 550.
  return _content->Rect().YMax() - section.Whole->LocalPosition().y - section.Whole->Rect().YMax();
}

void EquipConsumableView::ScrollToSection(Section section, bool animate) {
  constexpr float above = 24, seconds = 0.25f;
  // Stops 24 short, so that the heading has some air above it. An offset of 900 gives 876, or 700
  // if the list ends there. The inner max keeps the upper bound from falling below 0, which
  // std::clamp doesn't allow.
  const float target =
      std::clamp(OffsetFromTop(PartsOf(section)) - above, 0.f, std::max(_scroll->End().y, 0.f));
  if (animate) return _scroll->ScrollTo({0, target}, seconds, core::Ease::OutCubic);
  SelectTab(PartsOf(section));
  _scroll->SetPosition({0, target});
}

// Selects the tab of the last section that has reached the top. At the end of the list, this is the last
// section of all.
void EquipConsumableView::OnScrolled() {
  // Must be larger than the 24 that ScrollToSection leaves above a heading. A section at 900 is
  // scrolled to 876 and counts as reached, since 900 <= 876 + 48; with no margin the tab before it
  // would be selected.
  constexpr float margin = 48;
  // During a jump the selection is left alone, so the sections passing by don't replace the tab
  // that was touched.
  if (_scroll->IsJumping()) return;
  const float position = _scroll->Position().y;
  // A list too short to scroll stays at 0 and isn't at its end, so its first section keeps the
  // tab. The 1 allows for rounding.
  const bool isAtEnd = position > 0 && position >= _scroll->End().y - 1;
  const SectionParts* reached = nullptr;
  // The first active section is taken in any case, and later ones replace it. At the end they all
  // do, because a short last section may not be able to reach the top.
  for (const SectionParts& parts : _sections)
    if (parts.Whole->GetObject().IsActiveSelf() &&
        (!reached || isAtEnd || OffsetFromTop(parts) <= position + margin))
      reached = &parts;
  if (reached) SelectTab(*reached);
}

void EquipConsumableView::SelectTab(const SectionParts& selected) {
  // Compares addresses, so the argument has to be an element of _sections and not a copy.
  for (const SectionParts& parts : _sections) parts.Tab->SetSelected(&parts == &selected);
}

}  // namespace ui
