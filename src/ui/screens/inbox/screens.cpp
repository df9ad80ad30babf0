/*
 * Lists two inbox screens that can be opened by name; both make the hub first and then present the
 * inbox on it at a fixed tab.
 */
#include "ui/screens/inbox/inbox_hub.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/sample_hub.h"
#include "ui/screens/screen_list.h"

namespace ui {

// The tab is a template argument, so each instance is a plain function that needs only the
// services.
template <InboxTab Tab>
static ViewController::Pointer MakeInbox(const Services& services) {
  return MakeHubThenOpen(services, [](MainHubViewController& hub) {
    hub.PresentViewController(CreateInboxHubViewController(hub.Context(), Tab));
  });
}

// In seconds. The pages and pictures come from the back end.
static constexpr float kUntilAllIsThere = 30;
static constexpr ListedScreen kInboxScreens[] = {
    {"InboxHubView", MakeInbox<InboxTab::Inbox>, kUntilAllIsThere},
    {"InboxNewsView", MakeInbox<InboxTab::News>, kUntilAllIsThere}};

constinit const ScreenFolder InboxScreens{"inbox", kInboxScreens};

}  // namespace ui
