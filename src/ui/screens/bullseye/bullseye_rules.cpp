/*
 * Builds the guide from a fixed list of pages, each pairing an icon with a text key, and adds a
 * button that opens the event's section of the help center.
 */
#include "ui/screens/bullseye/bullseye_rules.h"

#include "configuration/runtime_configuration.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/guide_popup.h"
#include "ui/support/customer_support.h"

namespace ui {

ViewController::Pointer CreateBullseyeRulesViewController(const Services& services) {
  static constexpr GuidePopupView::Page pages[] = {{"target", "bullseye_rules_target"},
                                                   {"ball", "bullseye_rules_turns"},
                                                   {"bag", "bullseye_rules_prizes"},
                                                   {"ticket", "bullseye_rules_tickets"}};
  GuidePopupView& view = GuidePopupView::Create("SuperBullseyeFaqView", "Super Bullseye", pages);
  AnimatedButton& more =
      CreateTextButton(view.Panel(), "ReadMore", "bullseye_read_more", theme::ButtonStyle::Blue);
  theme::RectOf(more).SetHints({.preferred = {480, 110}});
  // The section is read once, when the guide is created, and captured by value, so the handler
  // needs no services later. The view owns the subscription, which ties it to the view's lifetime.
  view.Own(more.Clicked.Add([section = services->Configuration->RemoteConfiguration().BullseyeFaqSectionId] {
    support::DefaultCustomerSupport::ShowHelpCenterSection(section);
  }));
  return core::Make<GuidePopupViewController>(view);
}

}  // namespace ui
