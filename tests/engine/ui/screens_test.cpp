#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/input/moving_finger.h"
#include "engine/ui/club_screens.h"
#include "engine/ui/driver.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"

namespace ui {
namespace {

using clubs::ClubRow;
using clubs::Put;
using clubs::PutButton;
using core::Vector2;

struct ScreensTest : core::EngineTest {
  Driver t;
  std::string Why(const std::function<void()>& call) {
    try {
      call();
    } catch (const core::Error& error) {
      return error.what();
    }
    return "worked";
  }
};

TEST_F(ScreensTest, APlayerFindsAClubJoinsItAndComesBack) {
  Canvas::Create("SearchView").GetObject().Add<clubs::SearchView>();
  t.ShowRow("_list", 300);
  t.Click("ClubRow[301]");
  EXPECT_EQ(t.Read("JoinPopup/_title"), "Join Club 301?");
  EXPECT_EQ(Why([&] { t.Click("_searchField"); }), "_searchField is covered by JoinPopup/_backdrop");
  t.Click("_cancelButton");
  EXPECT_FALSE(t.Shown("JoinPopup"));

  t.Click("_searchField");
  t.Type("Smashers and more");
  t.Press(input::Key::Backspace);
  EXPECT_EQ(t.Read("_searchField"), "Smasher");
  t.Press(input::Key::Return);
  t.Click("ClubRow[3]/_name");
  t.Click("_confirmButton");
  EXPECT_EQ(t.Read("ClubView/_title"), "Smasher Club 3");
  t.Click("_backButton");
  t.Until([&] { return !t.Shown("ClubView"); });
  EXPECT_TRUE(t.Shown("ClubRow[3]"));
}

TEST_F(ScreensTest, ClicksThatCannotLandSayWhy) {
  Canvas& canvas = Canvas::Create("View");
  Button& button = PutButton(canvas.GetTransform(), "_play", "Play");
  int clicks = 0;
  const core::Connection counting = button.Clicked.Add([&] { ++clicks; });
  EXPECT_EQ(Why([&] { t.Click("_pay"); }), "_pay doesn't exist");
  Group& group = canvas.GetObject().Add<Group>();
  group.interactable = false;
  EXPECT_EQ(Why([&] { t.Click("_play"); }), "_play is switched off");
  group.interactable = true;
  {
    const core::Completion block = Pointers::Block();
    t.patience = {};
    EXPECT_EQ(Why([&] { t.Click("_play"); }), "_play can't be touched: touches are blocked");
    block.Finish();
  }
  Image& cover = Put<Image>(canvas.GetTransform(), "glow", {500, 500});
  EXPECT_EQ(Why([&] { t.Click("_play"); }), "_play is covered by View/glow");
  cover.takesTouches = false;
  t.Click("_play");
  EXPECT_EQ(clicks, 1);
  core::DispatchQueue::Post([&] { cover.takesTouches = true; });  // as when a popup opens at this moment
  EXPECT_EQ(Why([&] { t.Click("_play"); }), "_play was covered by View/glow while it was pressed");
  EXPECT_EQ(clicks, 1);
  button.GetObject().SetActive(false);
  EXPECT_EQ(Why([&] { t.Click("_play"); }), "_play is hidden: View/_play is switched off");
  PutButton(canvas.GetTransform(), "_play", "Play again");
  PutButton(canvas.GetTransform(), "_play", "And again");
  EXPECT_EQ(Why([&] { t.Click("_play"); }), "_play may be View/_play or View/_play: say more of the path");
}

// Touches pass through the hole of a cover, and through groups that let them pass.
TEST_F(ScreensTest, AllWidgetsUnderAPlaceAreFoundFrontToBack) {
  Canvas& under = Canvas::Create("under", 3);
  Canvas& over = Canvas::Create("over", 3.5f);
  Image& back = Put<Image>(under.GetTransform(), "back", {300, 300});
  Image& front = Put<Image>(over.GetTransform(), "front", {300, 300});
  Image& inner = Put<Image>(front.GetTransform(), "inner", {100, 100}, {100, 0});
  std::vector<Graphic*> found;
  Pointers::AllAt({90, 0}, found);
  EXPECT_EQ(found, (std::vector<Graphic*>{&inner, &front, &back}));
  ShapeMask& hole = front.GetObject().Add<ShapeMask>();
  hole.shape = &inner;
  hole.inverted = true;
  EXPECT_EQ(Pointers::At({90, 0}), &back);
  EXPECT_EQ(Pointers::At({0, 0}), &front);
}

TEST_F(ScreensTest, APressThatMovesBecomesADragAndNoClickFollows) {
  clubs::SearchView& view = Canvas::Create("SearchView").GetObject().Add<clubs::SearchView>();
  t.Drag("ClubRow[4]", {0, -500});
  EXPECT_LT(view.list->Position().y, -5);  // pulled beyond its start
  EXPECT_FALSE(t.Shown("JoinPopup"));
  t.Until([&] { return view.list->Position().y == 0; });
  t.Drag("ClubRow[4]", {0, 500});
  const float letGo = view.list->PositionAlong();
  EXPECT_GT(letGo, 400);
  t.Until([&] { return view.list->Velocity() == Vector2::Zero; }, 5);
  EXPECT_GT(view.list->PositionAlong(), letGo + 100);  // the list glides on
}

TEST_F(ScreensTest, DragsAcrossAListBelongToTheListAroundIt) {
  Canvas& canvas = Canvas::Create("View");
  const auto scroll = [&](core::Transform& parent, const char* name, Vector2 size,
                          Vector2 content) -> ScrollView& {
    ScrollView& view = Put<ScrollView>(parent, name, size);
    Put<Image>(view.GetTransform(), std::string(name) + "Content", content);
    return view;
  };
  ScrollView& outer = scroll(canvas.GetTransform(), "outer", {1000, 1000}, {1000, 3000});
  RectTransform& inside = *outer.Content();
  ScrollView& inner = scroll(inside, "inner", {800, 300}, {3000, 300});
  inner.horizontal = true;
  inner.vertical = false;
  inner.SetContent(*inner.Content());
  inner.GetRect().SetAnchors({0.5f, 1}, {0.5f, 1});
  inner.GetRect().SetOffset({0, -400});
  t.Drag("innerContent", {-200, 20});
  EXPECT_GT(inner.Position().x, 150);
  EXPECT_EQ(outer.Position().y, 0);
  t.Until([&] { return inner.Velocity() == Vector2::Zero; }, 5);
  const float before = inner.Position().x;
  t.Drag("innerContent", {10, 200});
  EXPECT_GT(outer.Position().y, 150);
  EXPECT_EQ(inner.Position().x, before);
}

// On slow phones, a quick flick and its end come in one frame.
TEST_F(ScreensTest, AQuickFlickScrollsEquallyFarAtAnyFrameRate) {
  Canvas& canvas = Canvas::Create("View");
  ScrollView& list = Put<ScrollView>(canvas.GetTransform(), "list", {1000, 1000});
  Put<Image>(list.GetTransform(), "content", {1000, 90'000});
  list.SetContent(*list.Content());
  for (const double seconds : {0.05, 0.15}) {
    float usual = 0;
    for (const int rate : {60, 30, 20, 15}) {
      const double frame = 1. / rate;
      float way = 0;
      for (const double late : {0.1, 0.35, 0.6, 0.85}) {
        list.SetPosition({0, 40'000});
        t.Step(frame);
        const input::testing::MovingFinger finger(Pointers::ToPixels({0, -200}), {0, 350}, seconds,
                                                  late * frame);
        for (double passed = 0; passed < 5; passed += frame) t.Step(frame);
        way += (list.Position().y - 40'000) / 4;
      }
      if (usual == 0) usual = way;
      EXPECT_NEAR(way / usual, 1, 0.2f) << seconds << " s at " << rate;
    }
  }
}

// The frame in which the list reaches its end may be a long one.
TEST_F(ScreensTest, AListSwingsEquallyFarBeyondItsEndAtAnyFrameRate) {
  Canvas& canvas = Canvas::Create("View");
  ScrollView& list = Put<ScrollView>(canvas.GetTransform(), "list", {1000, 1000});
  Put<Image>(list.GetTransform(), "content", {1000, 9000});
  list.SetContent(*list.Content());
  for (const auto& [frame, late] : {std::pair(1 / 60., 1 / 60.), {0.05, 0.05}, {1 / 60., 0.3}}) {
    list.SetPosition(list.End() - Vector2{0, 100});
    list.SetVelocity({0, 3000});
    t.Step(late);
    float farthest = 0;
    for (double passed = 0; passed < 1; passed += frame) {
      farthest = std::max(farthest, list.Position().y - list.End().y);
      t.Step(frame);
    }
    EXPECT_NEAR(farthest, 65, 25) << late;
    EXPECT_EQ(list.Position(), list.End());
  }
}

// The champions' cards are such a list.
TEST_F(ScreensTest, ASnappingListRestsOnlyAtARow) {
  struct Cards : core::Object, ListDelegate {
    int GetNumberOfCells(RecyclingList&) override { return 40; }
    float GetCellViewSize(RecyclingList&, int) override { return 919; }
    ListCell* GetCellView(RecyclingList&, int, int) override { return nullptr; }
  } cards;
  Canvas& canvas = Canvas::Create("View");
  RecyclingList& list = Put<RecyclingList>(canvas.GetTransform(), "Cards", {1125, 1000});
  list.GetObject().Add<TouchArea>();
  RectTransform::Create("content", &list.GetTransform());
  list.horizontal = true;
  list.vertical = false;
  list.SetContent(*list.Content());
  list.spacing = 30;
  list.insetStart = list.insetEnd = (1125 - 919) / 2.f;
  list.snapping.on = true;
  list.SetDelegate(&cards);
  const auto row = [&] { return list.PositionAlong() / 949; };
  const Vector2 right = Pointers::ToPixels({200, 0}), flick{-300, 0};
  for (const int rate : {60, 30, 20, 15})
    for (const double late : {0.1, 0.35, 0.6, 0.85}) {
      const double frame = 1. / rate;
      const auto wait = [&](double seconds) {
        for (; seconds > 0; seconds -= frame) t.Step(frame);
      };
      const auto touch = [&](Vector2 way, double seconds) {
        return input::testing::MovingFinger(right, way, seconds, late * frame);
      };
      list.Reload(10 / 39.f);
      {
        const auto finger = touch(flick, 0.05);
        wait(3);
        EXPECT_NEAR(row(), 11, 0.002f) << "flicked at " << rate << ", " << late;
      }
      {
        const auto finger = touch(flick, 0.05);
        wait(0.25);
      }
      const float moving = row();
      {
        const auto finger = touch({}, 0.3);
        wait(0.25);
        const float held = row();
        EXPECT_GT(std::abs(std::remainder(held, 1)), 0.01f) << "a finger holds the list";
        wait(1);
      }
      EXPECT_NEAR(std::remainder(row(), 1), 0, 0.002f) << "touched at " << moving << " at " << rate;
    }
  const float before = std::round(row());
  for (int notch = 0; notch < 3; ++notch) {
    input::Input::ReportWheel({0, -1}, right);
    t.Step(0.4);
  }
  t.Step(1);
  t.Until([&] { return !list.IsJumping(); });
  EXPECT_NEAR(row(), before + 1, 0.002f) << "the wheel";
}

// Most mice have one wheel for both directions. Sticks report each direction by itself.
TEST_F(ScreensTest, AMouseWheelAlsoScrollsHorizontalLists) {
  Canvas& canvas = Canvas::Create("View");
  ScrollView& list = Put<ScrollView>(canvas.GetTransform(), "list", {1000, 1000});
  Put<Image>(list.GetTransform(), "content", {9000, 1000});
  list.horizontal = true;
  list.vertical = false;
  list.SetContent(*list.Content());
  t.Step();
  for (const Vector2 notches : {Vector2{0, -1}, {1, -3}, {1, 2}}) {
    const float before = list.Position().x;
    input::Input::ReportWheel(notches, Pointers::ToPixels({0, 0}));
    t.Step();
    EXPECT_NEAR(list.Position().x, before + 160, 0.1f) << notches.y;
  }
}

// In wide windows, most of the width is beside the page.
TEST_F(ScreensTest, AMouseWheelBesideThePageScrollsThePage) {
  Canvas& page = Canvas::Create("Page");
  ScrollView& list = Put<ScrollView>(page.GetTransform(), "list", {600, 1000});
  Put<Image>(list.GetTransform(), "content", {600, 9000});
  list.SetContent(*list.Content());
  t.Step();
  const auto turnBeside = [&] {
    input::Input::ReportWheel({0, -1}, Pointers::ToPixels({500, 300}));
    t.Step();
    return list.Position().y;
  };
  EXPECT_NEAR(turnBeside(), 160, 0.1f);
  Put<Image>(Canvas::Create("Popup").GetTransform(), "card", {400, 1000});
  EXPECT_NEAR(turnBeside(), 160, 0.1f) << "a popup covers the list";
}

TEST_F(ScreensTest, ListsKeepOnlyTheRowsThatShow) {
  clubs::SearchView& view = Canvas::Create("SearchView").GetObject().Add<clubs::SearchView>();
  RecyclingList& list = *view.list;
  EXPECT_EQ(list.LastVisible(), 9);  // 1600 units hold ten rows of 160
  int shown = 0, hidden = 0;
  const core::Connection shows = list.CellShown.Add([&](ListCell&) { ++shown; });
  const core::Connection hides = list.CellHidden.Add([&](ListCell&) { ++hidden; });
  bool arrived = false;
  list.Jump(250, {.listOffset = 0.5f, .cellOffset = 0.5f, .seconds = 0.5f}, [&] { arrived = true; });
  t.Until([&] { return arrived; });
  EXPECT_NEAR(list.PositionAlong(), 250 * 160 + 74 - 800, 0.1f);
  EXPECT_EQ(shown, hidden + list.LastVisible() - list.FirstVisible() + 1 - 10);
  EXPECT_LE(view.made, 12);
  EXPECT_EQ(t.Read("ClubRow[250]"), "Club 250");
  input::Input::ReportWheel({0, -1}, Pointers::ToPixels({0, 0}));
  t.Step();
  EXPECT_NEAR(list.PositionAlong(), 250 * 160 + 74 - 800 + 160, 0.1f);
  input::Input::ReportWheel({0, 1}, Pointers::ToPixels({0, 0}));
  t.Step();
  list.ReloadInPlace();
  EXPECT_NEAR(list.PositionAlong(), 250 * 160 + 74 - 800, 0.1f);
  list.Reload(1);
  EXPECT_EQ(list.LastVisible(), 499);
  list.Clear();
  EXPECT_EQ(list.FirstVisible(), -1);
  EXPECT_EQ(list.Count(), 0);
}

// The player's own row stays in sight: screens pin it to the edge through which it left.
TEST_F(ScreensTest, ARowThatLeavesTellsThroughWhichEnd) {
  RecyclingList& list = *Canvas::Create("SearchView").GetObject().Add<clubs::SearchView>().list;
  std::string edges;
  const core::Connection leaving = list.CellRecycled.Add([&](ListCell& cell) {
    if (cell.DataIndex() == 50) edges += list.FirstVisible() >= 50 ? "top " : "bottom ";
  });
  for (const int row : {50, 300, 50, 0, 45, 60}) list.Jump(row, {});
  EXPECT_EQ(edges, "top bottom top ");
}

// Rows grow when their pictures arrive late. The lines that the player is reading must stay in place.
TEST_F(ScreensTest, RowsThatGrowAboveDoNotMoveTheOthers) {
  struct Growing : clubs::SearchView {
    float first = 100;
    float GetCellViewSize(RecyclingList&, int row) override { return row == 0 ? first : row == 7 ? 0 : 148; }
  };
  Growing& view = Canvas::Create("SearchView").GetObject().Add<Growing>();
  view.list->SetPositionAlong(400);
  const float before = view.list->CellAt(5)->GetTransform().Position().y;
  view.first = 390;
  view.list->RemeasureRows();
  EXPECT_FLOAT_EQ(view.list->CellAt(5)->GetTransform().Position().y, before);
  EXPECT_FLOAT_EQ(view.list->PositionAlong(), 690);
}

TEST_F(ScreensTest, TogglesAndSlidersFollowTheFinger) {
  Canvas& canvas = Canvas::Create("View");
  canvas.GetObject().Add<ToggleGroup>();
  std::array<Toggle*, 2> tabs;
  for (int i = 0; i < 2; ++i)
    tabs[size_t(i)] =
        &Put<Image>(canvas.GetTransform(), "tab" + std::to_string(i), {200, 100}, {300.f * i, 500})
             .GetObject()
             .Add<Toggle>();
  t.Click("tab0");
  t.Click("tab1");
  t.Click("tab1");
  EXPECT_FALSE(tabs[0]->IsOn());
  EXPECT_TRUE(tabs[1]->IsOn());

  Slider& slider = Put<Image>(canvas.GetTransform(), "volume", {800, 100}).GetObject().Add<Slider>();
  slider.SetRange(0, 10, true);
  t.Click("volume");
  EXPECT_EQ(slider.Value(), 5);
  t.Drag("volume", {200, 30});
  EXPECT_EQ(slider.Value(), 8);
  t.Drag("volume", {30, 200});
}

TEST_F(ScreensTest, TextFieldsEndAsTheKeyboardSays) {
  Canvas::Create("SearchView").GetObject().Add<clubs::SearchView>();
  InputField& field = t.Get<InputField>("_searchField");
  std::string story;
  const core::Connection status =
      field.StatusChanged.Add([&](KeyboardStatus now) { story += "VDCL"[int(now)]; });
  const core::Connection ended =
      field.Ended.Add([&](const std::string& value) { story += "(" + value + ")"; });
  field.accepts = [](char32_t character) { return character != U'x'; };
  t.Click("_searchField");
  t.Type("Axé");
  t.Click("ClubRow[9]");  // a touch elsewhere
  t.Click("_cancelButton");
  t.Click("_searchField");
  t.Press(input::Key::Left);
  t.Type("b");
  EXPECT_EQ(field.Value(), "Abé");
  input::Input::ReportText("\r\nxyz and a whole page");  // pasted
  t.Step();
  EXPECT_EQ(field.Value(), "Abyz ané");  // as much as there is room for
  t.Press(input::Key::Back);
  EXPECT_EQ(story, "VL(Aé)VC(Aé)");
}

TEST_F(ScreensTest, ThousandsOfRandomStepsLeaveNoError) {
  logging::Capture log;
  core::SeededRandom random(7);
  const auto next = [&](int end) { return int(random.Next() % uint32_t(end)); };
  Canvas::Create("SearchView").GetObject().Add<clubs::SearchView>();
  std::vector<core::Ref<RectTransform>> made;
  int clicks = 0;
  const auto any = [&]() -> RectTransform* {
    return made.empty() ? nullptr : made[size_t(next(int(made.size())))].Get();
  };
  for (int i = 0; i < 5000; ++i) {
    std::erase(made, nullptr);
    RectTransform* rect = any();
    switch (next(12)) {
      case 0: made.push_back(&Canvas::Create("canvas", float(3 + next(4))).GetRect()); break;
      case 1:
      case 2:
      case 3:
        if (!rect) break;
        made.push_back(
            &Put<Image>(*rect, "image", {float(next(600)), float(next(600))}, {float(next(500)) - 250, 0})
                 .GetRect());
        if (next(2)) {
          Button& button = made.back()->GetObject().Add<Button>();
          button.Own(button.InternalClicked.Add([&] { ++clicks; }));
          switch (next(3)) {
            case 0: button.Clicked.Add<&core::SceneObject::Destroy>(&button.GetObject()); break;
            case 1: button.Clicked.Add<&core::SceneObject::DestroyNow>(&rect->GetObject()); break;
            default: break;
          }
        }
        break;
      case 4:
        if (!rect || rect->GetObject().Get<Layout>()) break;
        if (next(2))
          rect->GetObject().Add<Column>(StackStyle{.spacing = 5, .stretch = next(2) == 0});
        else
          rect->GetObject().Add<Flow>();
        rect->FitContent(next(2) == 0, next(2) == 0);
        break;
      case 5:
        if (rect) rect->GetObject().SetActive(next(3) > 0);
        break;
      case 6:
        if (rect && next(3) == 0) next(2) ? rect->GetObject().Destroy() : rect->GetObject().DestroyNow();
        break;
      case 7:
        if (RectTransform* to = any();
            rect && to && !to->IsChildOf(*rect) && !rect->GetObject().Get<Canvas>())
          rect->SetParent(to, next(2) == 0);
        break;
      case 8: render::Screen::SetResolution(800 + next(800), 1600 + next(900)); break;
      case 9:
        if (rect) core::Instantiate(rect->GetObject(), rect->Parent());
        if (made.size() > 60)
          made.front() ? made.front()->GetObject().Destroy() : void(made.erase(made.begin()));
        break;
      default: {
        Vector2 place{float(next(1125)), float(next(2436))}, way;
        if (rect && next(3)) place = Pointers::ToPixels(rect->WorldRect().Center());
        if (next(3) == 0) way = {float(next(300)) - 150, float(next(900)) - 450};
        const int id = next(3);
        input::Input::ReportTouch(id, input::TouchPhase::Began, place);
        input::Input::ReportTouch(id, input::TouchPhase::Moved, place + way);
        // Some touches never end.
        if (next(4)) input::Input::ReportTouch(id, input::TouchPhase::Ended, place + way);
      }
    }
    core::Frame::Step();
  }
  render::Screen::SetResolution(1125, 2436);
  EXPECT_EQ(log.Lines(), std::vector<std::string>());
  EXPECT_GT(clicks, 30);
}

}  // namespace
}  // namespace ui
