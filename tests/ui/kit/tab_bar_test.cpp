#include "ui/kit/tab_bar.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/toggle.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/tabbed_screen_view.h"
#include "ui/theme/widgets.h"

namespace ui {
namespace {

struct TabsView : CanvasView, ITabBarSelector {
  std::string selected;
  void SelectTab(int32_t index) override { selected += "+" + std::to_string(index); }
  void DeselectTab(int32_t index) override { selected += "-" + std::to_string(index); }
  core::SceneObject& GetTabObject() override { return GetObject(); }
};

struct Page : TabBarItemViewController<RegularView> {
  Page(std::string name, std::string& log)
      : TabBarItemViewController(RectTransform::Create(name, nullptr).GetObject().Add<RegularView>()),
        name(name),
        log(log) {}
  void Present() override { log += "+" + name; }
  void Dismiss() override { log += "-" + name; }
  void Back() override { log += "<" + name; }
  void OnApplicationPause(bool) override { log += "p" + name; }
  const std::string name;
  std::string& log;
};
struct LastPage : Page {
  using Page::Page;
};

struct Popup : ViewControllerImplementation<CanvasView> {
  Popup() : ViewControllerImplementation(Canvas::Create("Popup").GetObject().Add<CanvasView>()) {}
  void Back() override { SelfDismiss(); }
};

struct TabBarTest : core::EngineTest {
  TabBarTest() {
    tabs->TView().Canvas().depth = 3;
    tabs->AddViewController(a);
    tabs->AddViewController(b);
    tabs->PresentImplementation();
    tabs->ShowInitial(0);
    tabs->AddViewController(c);
  }
  std::string TakeLog() { return std::exchange(log, {}); }

  std::string log;
  const std::shared_ptr<TabBarViewController<TabsView>> tabs =
      core::Make<TabBarViewController<TabsView>>(Canvas::Create("Tabs").GetObject().Add<TabsView>());
  const std::shared_ptr<Page> a = core::Make<Page>("a", log), b = core::Make<Page>("b", log),
                              c = core::Make<LastPage>("c", log);
};

TEST_F(TabBarTest, ShowsOnePageAtATime) {
  EXPECT_TRUE(a->HasFocus);
  EXPECT_FALSE(c->TView().GetObject().IsActive());
  tabs->Show(2);
  tabs->Show(2);
  EXPECT_EQ(TakeLog(), "+a-a+c");
  EXPECT_EQ(tabs->TView().selected, "+0-0+2+2");
  EXPECT_FALSE(a->HasFocus);
  EXPECT_FALSE(a->TView().GetObject().IsActive());
  EXPECT_EQ(tabs->GetViewControllerIndex<LastPage>(), 2);
  EXPECT_EQ(tabs->GetViewControllerIndex<Popup>(), -1);
  tabs->OnApplicationPauseInternal(true);
  EXPECT_EQ(TakeLog(), "papbpc");
  EXPECT_THROW(tabs->Show(3), std::out_of_range);
  EXPECT_EQ(tabs->ShownIndex(), 2);
}

TEST_F(TabBarTest, TheBackKeyClosesThenGoesHomeThenOut) {
  tabs->Show(1);
  const auto popup = core::Make<Popup>();
  b->PresentViewController(popup);
  EXPECT_EQ(popup->TView().GetDepth(), 4);  // over the whole screen
  TakeLog();
  tabs->OnApplicationBackKeyPressed();
  EXPECT_FALSE(b->Presenting());
  EXPECT_EQ(TakeLog(), "");
  tabs->OnApplicationBackKeyPressed();
  EXPECT_EQ(TakeLog(), "-b+a");
  tabs->OnApplicationBackKeyPressed();
  EXPECT_EQ(TakeLog(), "<a");
}

TEST_F(TabBarTest, CoveredAndDisabledTabsTakeNoClicks) {
  auto& view = TabbedScreenView::Create<TabbedScreenView>("Tabs");
  std::string clicked;
  const auto clicks = view.TabClicked.Add([&](int32_t tab) { clicked += std::to_string(tab); });
  std::vector<TabBarItemView*> items;
  for (const char* name : {"a", "b"}) items.push_back(&view.AddTab(LocalizedString(name)));
  const auto clickAll = [&] {
    for (TabBarItemView* tab : items) tab->Click();
    return std::exchange(clicked, {});
  };
  EXPECT_EQ(clickAll(), "01");
  view.CoverTabs(true);
  EXPECT_EQ(clickAll(), "");
  view.CoverTabs(false);
  items[1]->SetDisabled();
  EXPECT_EQ(clickAll(), "0");
  view.SelectTab(1);
  EXPECT_FALSE(items[1]->GetObject().Get<Toggle>()->IsOn());
}

TEST_F(TabBarTest, TheChosenTabGrowsUnlessTheBarHasJustAppeared) {
  auto& view = TabbedScreenView::Create<TabbedScreenView>("Tabs");
  std::vector<TabBarItemView*> items;
  for (const char* name : {"a", "b"}) items.push_back(&view.AddTab(LocalizedString(name)));
  const auto heightOf = [&](int tab) { return theme::RectOf(*items.at(size_t(tab))).Size().y; };
  view.SelectTab(0);
  EXPECT_EQ(heightOf(0), heightOf(1) + 12);
  const float chosen = heightOf(0);
  for (int i = 0; i < 2; ++i) core::Frame::Step(0.1);
  view.DeselectTab(0);
  view.SelectTab(1);
  for (int i = 0; i < 2; ++i) core::Frame::Step(0.05);
  EXPECT_GT(heightOf(1), chosen - 12);
  EXPECT_LT(heightOf(1), chosen);

  items[0]->SetDisabled();  // while its colours still change
  const auto colorOf = [&] { return items[0]->GetObject().Get<Image>()->surface.fill.At(0); };
  const core::Color grey = colorOf();
  for (int i = 0; i < 4; ++i) core::Frame::Step(0.05);
  EXPECT_EQ(colorOf(), grey);
  EXPECT_EQ(heightOf(0), chosen - 12);
  EXPECT_EQ(heightOf(1), chosen);
}

TEST_F(TabBarTest, ItsPagesCanBeReplaced) {
  TakeLog();
  tabs->Show(1);
  tabs->CleanupViewControllers();
  EXPECT_EQ(TakeLog(), "-a+b-b");
  EXPECT_EQ(tabs->ShownIndex(), 1);
  tabs->DismissImplementation(true);  // without a transition
  core::Frame::Step();
  EXPECT_EQ(a->View(), nullptr);
  tabs->AddViewController(core::Make<Page>("d", log));
  tabs->ShowInitial(0);
  EXPECT_EQ(TakeLog(), "+d");
}

}  // namespace
}  // namespace ui
