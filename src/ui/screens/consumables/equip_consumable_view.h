#pragma once

#include "ui/cards/consumable_card_view.h"
#include "ui/kit/screen_view.h"

namespace ui {

class ScrollView;
class TabBarItemView;
class WildcardButtonView;
struct CurrencyInfo;

// Wildcards, boosters and strings, one section below the other. A tab leads to each, and follows the
// scrolling.
class EquipConsumableView : public ScreenView {
 public:
  enum class Section : uint8_t { Wildcards, Boosters, Strings, Count };
  struct Card {
    ConsumableCardKind Kind;
    ConsumableCardInfo Info;
    std::function<void()> Clicked;
    std::optional<LocalizedString> Locked = {};  // the reason; none: not locked
  };
  static EquipConsumableView& Create();

  core::Event<> WildcardsClicked;  // to spend some on strings
  core::Event<> WildcardCapInfoClicked;

  void SetupSection(Section section, std::vector<Card> cards);  // without cards it is hidden
  void SetupTabs();                                             // for the sections that show
  void SetupWildcard(const CurrencyInfo& wildcards);
  void SetupWildcardInventoryInfo(bool isShown);
  void ScrollToSection(Section section, bool animate);
  void PlayCardsPopUpAnimation(float delay);  // for the strings' cards

 private:
  struct SectionParts {
    core::Ref<RectTransform> Whole, Cards;
    core::Ref<Image> Heading;
    core::Ref<TabBarItemView> Tab;
    std::vector<core::Ref<ConsumableCardView>> Views;
  };
  SectionParts& PartsOf(Section section) { return _sections[size_t(section)]; }
  float OffsetFromTop(const SectionParts& section) const;
  void OnScrolled();
  void SelectTab(const SectionParts& selected);

  std::array<SectionParts, size_t(Section::Count)> _sections;
  core::Ref<ScrollView> _scroll;
  core::Ref<RectTransform> _content, _tabs;
  core::Ref<WildcardButtonView> _wildcardButton;
  core::Ref<AnimatedButton> _capInfoButton;
};

}  // namespace ui
