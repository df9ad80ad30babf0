#pragma once

#include "engine/ui/recycling_list.h"
#include "metagame/model/shop/offer.h"
#include "ui/framework/view.h"

namespace configuration {
struct StoreScrollingConfiguration;
}

namespace ui {

class ShopSection;
class TabBarItemView;

// A long list of sections, and a second one for a season as long as that has offers.
class ShopView : public RegularView, public ListDelegate {
 public:
  using Tab = metagame::ShopTabType;
  static ShopView& Create(std::string_view seasonalNameKey);

  core::Event<> Updated;  // each frame
  core::Event<Tab> TabClicked;
  core::Event<bool> ScrollingChanged;

  // `sections` must be in order. Keeps the scroll position.
  void SetSections(std::vector<core::Ref<ShopSection>> sections);
  void ScrollToBeginning();
  bool ScrollToSection(const ShopSection& section, bool atOnce);  // false if the section isn't in the list

  void ShowTab(Tab tab);
  void ShowTabsBar(bool isShown);
  void ShowSeasonalBadge(bool isShown);
  void UpdateStoreScrollsConfigs(const configuration::StoreScrollingConfiguration& scrolling);

  int GetNumberOfCells(RecyclingList&) override { return static_cast<int>(_sections.size()); }
  float GetCellViewSize(RecyclingList&, int index) override;
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

 protected:
  void Update() override { Updated(); }
  void OnDisable() override { ScrollingChanged(false); }

 private:
  float ScaleFactor() const;
  void Resize();

  core::Ref<RecyclingList> _list;
  std::vector<core::Ref<ShopSection>> _sections;
  core::Ref<ShopSection> _opensAt;  // stays in place while sections above it load, until the player scrolls
  std::vector<float> _heights;      // as last given to the list
  core::Ref<core::SceneObject> _tabsBar;
  std::array<core::Ref<TabBarItemView>, 2> _tabs;
  core::Ref<core::SceneObject> _seasonalBadge;
};

}  // namespace ui
