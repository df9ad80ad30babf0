#include "ui/screens/clubcontest/slam_tab_view.h"

#include "assets/characters/look.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/rewards/fitted_body.h"
#include "ui/screens/tutorial/tutorial_assets.h"

namespace ui {

using core::Color;
using core::Vector2;
using metagame::ClubSlamCourt;
using metagame::ClubSlamStatus;

struct SlamPark {
  struct CourtPlace {
    float X, Y, Scale;
  };
  Vector2 Size;
  CourtPlace Courts[4];
};

namespace {

constexpr float kShelfHeight = 450;

// `x` and `y` count from the park's upper left corner.
template <class T>
T& PlaceInPark(T& widget, float x, float y, Vector2 size) {
  return theme::Pin(widget, {0, 1}, {x, -y}, size);
}

// Nearer courts are larger.
constexpr SlamPark kPark{{1125, 1226}, {{306, 391, 1}, {819, 391, 1}, {280, 882, 1.17f}, {845, 882, 1.17f}}};
// Tablets have room for all courts side by side.
constexpr SlamPark kWidePark{{1700, 850}, {{232, 375, 1}, {644, 525, 1}, {1056, 375, 1}, {1468, 525, 1}}};
// Short phones have smaller courts, so that the words on their flags stay large.
constexpr SlamPark kLowPark{{1125, 860},
                            {{306, 225, 0.74f}, {819, 225, 0.74f}, {306, 645, 0.74f}, {819, 645, 0.74f}}};

const SlamPark& ParkForScreen() {
  constexpr float wide = 1300, low = 2250;
  const Vector2 screen = Canvas::ScreenSize();
  return screen.x > wide ? kWidePark : screen.y < low ? kLowPark : kPark;
}

LocalizedString CourtLabel(ClubSlamCourt court) {
  switch (court) {
    case ClubSlamCourt::Hard1: return Localizer::Localize("club_slam_court_hard");
    case ClubSlamCourt::Hard2: return Localizer::Localize("club_slam_court_hard_2");
    case ClubSlamCourt::Grass: return Localizer::Localize("club_slam_court_grass");
    case ClubSlamCourt::Clay: return Localizer::Localize("club_slam_court_clay");
    default: return Localizer::Localize("club_slam_court_football");
  }
}

}  // namespace

ClubSlamTabView& ClubSlamTabView::Create() {
  RectTransform& whole = RectTransform::Create("ClubSlamTabView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<ClubSlamTabView>();
  view.BuildBackdrop();
  view._park = &RectTransform::Create("Park", &whole);
  view._park->Fill(0, kShelfHeight, 0, ClubSlamInfoTickerView::Size.y + 4);
  view._park->Resized.Add<&ClubSlamTabView::FitPark>(&view);
  view.BuildPark();
  view.BuildCoach();

  RectTransform& shelf = RectTransform::Create("Shelf", &whole);
  view._shelf = &shelf;
  shelf.SetAnchors({0, 0}, {1, 0});
  shelf.SetOffsets({0, 0}, {0, kShelfHeight});
  Image& ground =
      theme::CreatePanel(shelf, {}, Surface({theme::Rgb(0x0F3A8F, 0.9f), theme::Rgb(0x0A2358, 0.98f)}));
  ground.takesTouches = false;
  ground.GetRect().Fill(-theme::BeyondWindow, 0, -theme::BeyondWindow, 0);
  Image& edge = theme::CreatePanel(ground, {}, Surface(theme::Rgb(0x2F7BFF)));
  edge.takesTouches = false;
  edge.GetRect().SetAnchors({0, 1}, {1, 1});
  edge.GetRect().SetOffsets({0, 0}, {0, 6});
  CreateTouchButton(shelf).Clicked.Add<&ClubSlamTabView::GroundClicked>(&view);
  view._bar = &theme::Pin(ClubSlamCharacterBarView::Create(shelf), {0.5f, 0}, {0, 216},
                          ClubSlamCharacterBarView::Size);
  view._ticker = &theme::Pin(ClubSlamInfoTickerView::Create(whole), {0.5f, 1},
                             {0, -ClubSlamInfoTickerView::Size.y / 2}, ClubSlamInfoTickerView::Size);
  return view;
}

// A meadow below the sky, darker behind the hub's own controls.
void ClubSlamTabView::BuildBackdrop() {
  Image& sky = theme::CreatePanel(*this, {}, Surface({theme::Rgb(0x7ED0FF), theme::Rgb(0xBFEAFF)}));
  sky.GetObject().name = "ClubSlamAnimatedBackground";
  sky.takesTouches = false;
  _backdrop = &sky.GetRect();
  _backdrop->Fill();
  constexpr float horizon = 0.78f;
  Image& meadow = theme::CreatePanel(sky, {}, Surface({theme::Rgb(0x7CCB4A), theme::Rgb(0x3E9B35)}));
  meadow.takesTouches = false;
  meadow.GetRect().SetAnchors({0, 0}, {1, horizon});
  meadow.GetRect().SetOffsets({0, 0}, {0, 0});
  constexpr int stripes = 9;
  for (int i = 0; i < stripes; ++i) {
    Image& stripe = theme::CreatePanel(
        meadow, {}, Surface(Color::White.WithAlpha(0.05f)).Slant(float(4 - i) * 120, float(4 - i) * 120));
    stripe.takesTouches = false;
    const float middle = (float(i) + 0.5f) / stripes;
    stripe.GetRect().SetAnchors({middle, 0}, {middle, 1});
    stripe.GetRect().SetOffsets({-36, 0}, {36, 0});
  }
  _pitch = &RectTransform::Create("Pitch", &meadow.GetTransform());
  _pitch->Fill();
  const auto line = [&](Vector2 middle, Vector2 size, float radius) {  // outlines a box
    constexpr float width = 12;
    Image& drawn = theme::CreatePanel(
        *_pitch, {}, Surface(Color::White.WithAlpha(0), radius).Border(width, Color::White.WithAlpha(0.55f)));
    drawn.takesTouches = false;
    theme::Pin(drawn, middle, {}, size);
  };
  line({0.5f, 1}, {760, 420}, 0);
  line({0.5f, 1}, {380, 190}, 0);
  line({0.5f, 0.5f}, {1400, 12}, 0);
  line({0.5f, 0.5f}, {460, 460}, 230);
  SetFootball(false);
  const Color night = theme::Night;
  Image& shade = theme::CreatePanel(sky, {},
                                    Surface(Fill{{0, night.WithAlpha(0.85f)},
                                                 {0.31f, night.WithAlpha(0)},
                                                 {0.62f, night.WithAlpha(0)},
                                                 {1, night.WithAlpha(0.9f)}}));
  shade.takesTouches = false;
  shade.GetRect().Fill();
}

void ClubSlamTabView::BuildPark() {
  _shownPark = &ParkForScreen();
  const Vector2 size = _shownPark->Size;
  RectTransform& body = FittedBody::Create(*_park, size);
  const auto picture = [&](const char* icon, float x, float y, Vector2 size) {
    PlaceInPark(theme::CreateIcon(body, icon), x, y, size).takesTouches = false;
  };
  picture("club_house", size.x / 2, 20, {390, 200});
  constexpr std::tuple<float, float, float> bushes[] = {
      {70, 40, 60},   {170, 80, 44},  {280, 40, 40},  {860, 50, 46}, {960, 90, 40},  {1060, 40, 62},
      {562, 340, 52}, {556, 560, 44}, {566, 860, 56}, {40, 680, 56}, {1092, 670, 60}};
  const Vector2 stretch{size.x / kPark.Size.x, size.y / kPark.Size.y};
  for (const auto& [x, y, radius] : bushes)
    picture("park_bush", x * stretch.x, y * stretch.y, Vector2::One * (radius * 2.4f));
  _courts = &RectTransform::Create("Courts", &body);
  _courts->Fill();
  CreateTouchButton(*_courts).Clicked.Add<&ClubSlamTabView::GroundClicked>(this);
  _rules = &theme::CreateIconButton<AnimatedButton>(body, "question");
  _rules->GetObject().name = "Rules";
  PlaceInPark(*_rules, size.x - 90, 78, {100, 100});
  _rules->Clicked.Add<&ClubSlamTabView::RulesClicked>(this);
}

// Builds the park anew when the window's shape needs another one.
void ClubSlamTabView::FitPark() {
  if (_shownPark == &ParkForScreen()) return;
  const bool isRunning = _courts->GetObject().IsActiveSelf();
  for (core::Transform& former : _park->Children()) former.GetObject().Destroy();
  _courtViews.clear();
  BuildPark();
  ShowCourts(isRunning);
  _ticks.UpdateFrequency(1);  // so that the next Update shows the courts
}

void ClubSlamTabView::BuildCoach() {
  _coach = &RectTransform::Create("Coach", &GetTransform());
  _coach->GetObject().SetActive(false);
  _coach->Fill(0, 0, 0, ClubSlamInfoTickerView::Size.y + 20);
  _coachPicture = &CharacterPicture::Create(*_coach, {});
  theme::RectOf(*_coachPicture).SetAnchors({0, 0}, {1, 0.72f});
  theme::RectOf(*_coachPicture).SetOffsets({0, 0}, {0, 0});
  Image& bubble = theme::CreatePanel(*_coach, {}, theme::Tooltip);
  bubble.GetObject().name = "Speech";
  bubble.GetRect().SetAnchors({0.5f, 1}, {0.5f, 1});
  bubble.GetRect().SetPivot({0.5f, 1});
  bubble.GetRect().SetSize({900, 250});
  bubble.GetRect().SetOffset({0, -20});
  CreateLocalizedText(bubble, "club_slam_no_cycle_coach_message", theme::Plain(theme::Ink, 42).Wrapped())
      .GetRect()
      .Fill(48, 20, 48, 20);
}

void ClubSlamTabView::Update() {
  if (_ticks.ShouldUpdate()) Ticked();
}

// The backdrop has been moved to the hub, so it doesn't end with this view.
void ClubSlamTabView::OnDestroy() {
  if (_backdrop) _backdrop->GetObject().Destroy();
}

void ClubSlamTabView::SetupCourts(const assets::ClubSlamAssetsFactory& art,
                                  const metagame::ClubSlamCourtData::Courts& courts, int64_t now) {
  const auto& places = _shownPark->Courts;
  const auto isShown = [&](size_t i) {
    return i < _courtViews.size() && _courtViews[i]->Court() == courts.AtIndex(i).first;
  };
  bool isSame = _courtViews.size() == std::min(courts.size(), std::size(places));
  for (size_t i = 0; isSame && i < _courtViews.size(); ++i) isSame = isShown(i);
  if (!isSame) {
    for (const auto& old : std::exchange(_courtViews, {})) old->GetObject().Destroy();
    for (size_t i = 0; i < std::min(courts.size(), std::size(places)); ++i) {
      const ClubSlamCourt court = courts.AtIndex(i).first;
      const SlamPark::CourtPlace& place = places[i];
      auto& view = ClubSlamCourtView::Create(*_courts, court, art.GetCourtCustomizationForType(court),
                                             CourtLabel(court), place.Scale);
      PlaceInPark(view, place.X, place.Y, theme::RectOf(view).Size());
      view.Own(view.Clicked.Add([this, court] { CourtClicked(court); }));
      _courtViews.emplace_back(&view);
    }
  }
  for (const auto& view : _courtViews) view->SetupCourt(courts.at(view->Court()), now);
}

void ClubSlamTabView::SetFootball(bool isFootball) { _pitch->GetObject().SetActive(isFootball); }

void ClubSlamTabView::ShowCourts(bool areOpen) {
  for (const RectTransform* part : {_courts.Get(), &theme::RectOf(*_rules)})
    part->GetObject().SetActive(areOpen);
}

void ClubSlamTabView::ShowStatus(const Services& services, ClubSlamStatus status) {
  ShowCourts(status == ClubSlamStatus::Running);
  const bool isOver = status == ClubSlamStatus::NoCycle;
  _shelf->GetObject().SetActive(!isOver);
  if (isOver && !_coach->GetObject().IsActiveSelf())
    _coachPicture->Setup(LookOf(services, *GetTutorialAssets(services)));
  _coach->GetObject().SetActive(isOver);
}

}  // namespace ui
