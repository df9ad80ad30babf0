#pragma once

#include "configuration/shop_settings.h"
#include "ui/screens/shop/shop_context.h"
#include "ui/screens/shop/shop_section.h"

namespace ui {

// The shop's sections in order. A table in the source file names all kinds.
class ShopSections : public core::Object {
 public:
  using Place = configuration::SectionScrollReversePriority;

  explicit ShopSections(const ShopRef& shop) : _shop(shop) {}

  // Asks each row of the table what there is to show now. Keeps the sections that still apply.
  void Refresh();
  void Show(metagame::ShopTabType tab);  // puts the tab's sections into the list
  void Dismiss();
  const ShopSection* Find(Place place) const;  // the first one in this place; null if there is none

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
