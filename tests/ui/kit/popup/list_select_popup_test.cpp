#include "ui/kit/popup/list_select_popup.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/driver.h"
#include "ui/theme/widgets.h"

namespace ui {
namespace {

struct NumbersView : ListSelectPopupView<int> {
  NumbersView() { CellViewSize = {200, 148}; }
  void SetupCell(ListSelectPopupViewCell& cell, const int& number) override {
    theme::CaptionOf(cell).SetText(std::to_string(number));
  }
};

struct Numbers : ListSelectPopupViewController<NumbersView, int> {
  explicit Numbers(ActionOnElementSelected action = ActionOnElementSelected::ClosePopup)
      : ListSelectPopupViewController(NumbersView::Create<NumbersView>("Numbers", ""), action) {}
  std::vector<int> GetElements() override { return elements; }
  std::vector<int> elements;
};

struct ListSelectPopupTest : core::EngineTest {
  std::shared_ptr<Numbers> Show(int count, ActionOnElementSelected action) {
    const auto popup = core::Make<Numbers>(action);
    for (int i = 0; i < count; ++i) popup->elements.push_back(i * i);
    listeners.push_back(
        popup->ElementSelected.Add([this](int number) { log += std::to_string(number) + " "; }));
    listeners.push_back(popup->Closed.Add([this] { log += "closed"; }));
    popup->PresentImplementation();
    return popup;
  }
  std::vector<core::Connection> listeners;
  std::string log;
  Driver t;
};

TEST_F(ListSelectPopupTest, HandsOverWhatIsTappedAndCloses) {
  const auto popup = Show(10, ActionOnElementSelected::ClosePopup);
  t.Step();
  EXPECT_EQ(popup->TView().GetObject().GetAllInChildren<ListCell>().size(), 3u);
  t.Click("Numbers/row[2]/panel[1]");
  t.Until([&] { return !t.Shown("Numbers"); });
  EXPECT_EQ(log, "81 closed");
}

TEST_F(ListSelectPopupTest, MayStayOpen) {
  const auto popup = Show(400, ActionOnElementSelected::Nothing);
  t.Click("Numbers/row[0]/panel[0]");
  t.ShowRow("Numbers/list", 99);
  t.Click("Numbers/row[99]/panel[3]");
  popup->TView().SetupElements({7});
  t.Click("Numbers/row[0]/panel[0]");
  EXPECT_THROW(t.Click("Numbers/row[0]/panel[1]"), core::Error);
  EXPECT_EQ(log, "0 159201 7 ");
  popup->Destroy();
}

}  // namespace
}  // namespace ui
