#pragma once

#include "configuration/shop_settings.h"
#include "ui/screens/shop/shop_context.h"
#include "ui/screens/shop/shop_section.h"

namespace ui {

// Which sections there are, in order. Its table names them all.
class ShopSections : public core::Object {
 public:
  using Place = configuration::SectionScrollReversePriority;

  explicit ShopSections(const ShopRef& shop) : _shop(shop) {}

  // Asks each row of the table what there is to show by now. What is as it was, stays.
  void Refresh();
  void Show(metagame::ShopTabType tab);  // in the list
  void Dismiss();
  const ShopSection* Find(Place place) const;  // the first one; null: there is none

 private:
  struct Held {
    Place At;
    std::shared_ptr<ShopSection> Section;
  };
  std::shared_ptr<ShopSection> Provide(Place place, ShopSectionPlan plan);

  const ShopRef _shop;
  std::vector<Held> _sections;  // of both tabs
};

}  // namespace ui
