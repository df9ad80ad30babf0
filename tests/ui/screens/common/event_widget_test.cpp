#include "ui/screens/common/event_widget.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "ui/art/icons.h"

namespace ui {
namespace {

struct EventWidgetTest : core::EngineTest {
  struct Widget : WidgetViewController {
    Widget(EventWidgetTest& test, WidgetView& view, core::Transform& parent)
        : WidgetViewController(view, parent), test(test) {}
    bool IsEventVisible() const override { return test.left > 0; }
    WidgetState GetEventState() const override { return WidgetState::CanPlay; }
    int64_t SecondsToEnd() const override { return test.left; }
    void OnClick() override { ++test.clicks; }
    EventWidgetTest& test;
  };
  int64_t left = 3;
  int clicks = 0;
};

TEST_F(EventWidgetTest, TakesClicksAndGoesWithItsEvent) {
  art::ProvideIcons();
  Canvas& canvas = Canvas::Create("Home");
  static constexpr WidgetView::Customizations looks{{{"tab_events_label", &theme::Tone::Blue, "gift"},
                                                     {"tab_events_label", &theme::Tone::Orange, "gift"},
                                                     {"tab_events_label", &theme::Tone::Green, "ball"}}};
  const auto widget =
      core::Make<Widget>(*this, WidgetView::Create(canvas, "Widget", looks), canvas.GetTransform());
  Driver t;
  widget->PresentImplementation();
  t.Click("Widget");
  EXPECT_EQ(clicks, 1);
  EXPECT_TRUE(t.Shown("Widget"));
  left = 0;
  bool hasLeft = false;
  widget->TView().TransitionExit([&] { hasLeft = true; });
  t.Until([&] { return hasLeft; }, 5);
  EXPECT_FALSE(t.Shown("Widget"));
  widget->PresentImplementation();  // as when the home screen returns
  EXPECT_FALSE(t.Shown("Widget"));
  left = 3;  // the next event
  widget->PresentImplementation();
  t.Click("Widget");
  EXPECT_EQ(clicks, 2);
}

}  // namespace
}  // namespace ui
