#include "ui/screens/mainhub/main_menu_view.h"

#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "foundation/client/safe_area.h"
#include "ui/kit/currency_animation_behaviour.h"
#include "ui/screens/mainhub/main_menu_button_cycle.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Vector2;
using core::Vector3;

namespace {

constexpr Vector2 kScreen{1125, 2436};
constexpr float kOvershoot = 1.8f;

// Places on a screen of size kScreen, from its upper left corner. On other screens, each place keeps its
// distance from the edges at its anchor.
struct PlaceRow {
  HomePlace place;
  float left, top, width, height;
  Vector2 anchor;
};
constexpr Vector2 kUpperLeft{0, 1}, kUpperRight{1, 1}, kBottom{0.5f, 0};
constexpr PlaceRow kPlaceRows[] = {
    {HomePlace::TrophyRoad, 40, 240, 749, 172, kUpperLeft},
    {HomePlace::Inbox, 813, 250, 124, 124, kUpperRight},
    {HomePlace::InviteFriend, 961, 250, 124, 124, kUpperRight},
    {HomePlace::League, 40, 450, 172, 188, kUpperLeft},
    {HomePlace::ChampionBadge, 40, 662, 172, 188, kUpperLeft},
    {HomePlace::History, 913, 450, 172, 188, kUpperRight},
    {HomePlace::TowerOfFortune, 913, 662, 172, 188, kUpperRight},
    {HomePlace::LeftOffer, 0, 884, 182, 190, kUpperLeft},
    {HomePlace::Offer, 943, 884, 182, 190, kUpperRight},
    {HomePlace::Character, 232, 430, 661, 1090, kUpperLeft},  // MainMenuView::Create overrides this
    {HomePlace::Downloading, 362, 1436, 401, 84, kBottom},
    {HomePlace::TrophyCounter, 362, 1532, 401, 84, kBottom},
    {HomePlace::Season, 40, 1712, 272, 196, kBottom},
    {HomePlace::Play, 336, 1692, 453, 216, kBottom},
    {HomePlace::FreeBag, 813, 1712, 272, 196, kBottom},
    {HomePlace::Bag1, 40, 1936, 243, 256, kBottom},
    {HomePlace::Bag2, 307.3f, 1936, 243, 256, kBottom},
    {HomePlace::Bag3, 574.6f, 1936, 243, 256, kBottom},
    {HomePlace::Bag4, 841.9f, 1936, 243, 256, kBottom},
    // These replace the four tiles at the sides, and leave room for badges.
    {HomePlace::LeftWidgets, 14, 424, 224, 436, kUpperLeft},
    {HomePlace::RightWidgets, 887, 424, 224, 436, kUpperRight},
    {HomePlace::CrossPromo, 961, 1110, 124, 124, kUpperRight},
};

constexpr HomePlace Bag(int32_t index) { return HomePlace(int32_t(HomePlace::Bag1) + index); }

Image& CreateShade(MainMenuView& view, float height, bool above) {
  const core::Color dark = theme::Night.WithAlpha(above ? 0.78f : 0.92f), clear = theme::Night.WithAlpha(0);
  Image& shade = theme::CreatePanel(view, {}, Surface(above ? Fill(dark, clear) : Fill(clear, dark)));
  shade.takesTouches = false;
  const float edge = above ? 1 : 0;
  shade.GetRect().SetAnchors({0, edge}, {1, edge});
  shade.GetRect().SetOffsets({0, above ? -height : 0}, {0, above ? 0 : height});
  return shade;
}

RectTransform& CreateFilling(std::string name, RectTransform& parent) {
  RectTransform& rect = RectTransform::Create(std::move(name), &parent);
  rect.Fill();
  return rect;
}

}  // namespace

MainMenuView& MainMenuView::Create() {
  RectTransform& whole = RectTransform::Create("MainMenuView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<MainMenuView>();
  view._mainMenuPanel = &whole.GetObject().Add<Group>();
  CreateShade(view, 560, true);
  CreateShade(view, 1056, false);
  view._topPanel = &CreateFilling("Top", whole);
  view._topPanel->GetObject().Add<foundation::SafeArea>().top.enabled = true;
  view._bottomPanel = &CreateFilling("Bottom", whole);
  view._bottomPanel->GetObject().Add<foundation::SafeArea>().bottom.enabled = true;

  view._places.resize(std::size(kPlaceRows));
  for (const PlaceRow& row : kPlaceRows) {
    const bool isAbove = row.anchor != kBottom;
    RectTransform& outer = RectTransform::Create(std::string(core::Name(row.place)),
                                                 isAbove ? view._topPanel.Get() : view._bottomPanel.Get());
    const Vector2 middle{row.left + row.width / 2, kScreen.y - row.top - row.height / 2};
    outer.SetAnchors(row.anchor, row.anchor);
    outer.SetSize({row.width, row.height});
    outer.SetOffset(middle - core::Scale(row.anchor, kScreen));
    view._places[size_t(row.place)] = &CreateFilling("content", outer);
  }
  // The character gets all the room between the columns at the sides, down to the plate with the name.
  RectTransform& character = view.Outer(HomePlace::Character);
  character.SetAnchors({0.5f, 0}, {0.5f, 1});
  character.SetOffsets({-330, kScreen.y - 1520}, {330, -430});
  character.SetAsFirst();

  for (int32_t i = 0; i < BagCount; ++i) {
    Image& glow = theme::CreatePanel(view.Outer(Bag(i)), {}, Surface(core::Color::White, 32));
    glow.GetRect().Fill();
    glow.takesTouches = false;
    glow.color.a = 0;
    view._bagGlows[size_t(i)] = &glow;
  }
  return view;
}

RectTransform& MainMenuView::Outer(HomePlace place) const {
  return *RectTransform::Of(Place(place).Parent());
}

RectTransform& MainMenuView::BagPlace(int32_t index) const {
  if (index < 0 || index >= BagCount) throw core::Argument("there is no bag " + std::to_string(index));
  return Place(Bag(index));
}

void MainMenuView::HideUITillAfter1stMatch(bool hide) {
  for (const PlaceRow& row : kPlaceRows) {
    const bool stays = row.place == HomePlace::Character || row.place == HomePlace::TrophyCounter ||
                       row.place == HomePlace::Downloading || row.place == HomePlace::Play ||
                       row.place == HomePlace::Bag1;
    Place(row.place).GetObject().SetActive(stays || !hide);
  }
  for (const auto& glow : _bagGlows) glow->GetObject().SetActive(!hide);
  // Without its neighbours, PLAY is larger, as far as the champion's plate and the first bag leave room.
  Place(HomePlace::Play).SetLocalScale(Vector3::One * (hide ? 1.14f : 1.f));
}

void MainMenuView::SetMenuOpacity(float alpha) { _mainMenuPanel->alpha = alpha; }
void MainMenuView::SetTopPanelVisibility(bool visible) { _topPanel->GetObject().SetActive(visible); }
void MainMenuView::SetBottomPanelVisibility(bool visible) { _bottomPanel->GetObject().SetActive(visible); }

void MainMenuView::PrepareForAnimation() {
  core::Tween::KillAll(*this);
  for (const PlaceRow& row : kPlaceRows) {
    const bool moves = row.place != HomePlace::Character && row.place != HomePlace::Downloading &&
                       row.place != HomePlace::TrophyRoad && row.place != HomePlace::Offer &&
                       row.place != HomePlace::LeftOffer;
    if (moves) Outer(row.place).SetLocalScale(Vector3::Zero);
  }
  for (const auto& glow : _bagGlows) glow->color.a = 0;
}

core::Tween& MainMenuView::Grow(HomePlace place, float seconds) {
  return TweenLocalScale(Outer(place), Vector3::One, seconds).Eased(core::Ease::OutBack, kOvershoot);
}

void MainMenuView::DoAnimation() {
  core::Sequence& all = core::Sequence::Create(*this);
  for (int32_t i = 0; i < BagCount; ++i) {
    Image& glow = *_bagGlows[size_t(i)];
    const double flash = i * 0.15;
    all.Insert(i * 0.1, Grow(Bag(i), 0.3f))
        .Insert(flash, core::TweenTo(glow, glow.color.a, 1, 0.2f))
        .Insert(flash + 0.2, core::TweenTo(glow, glow.color.a, 0, 0.7f));
  }
  double start = 0.15;
  for (const HomePlace place : {HomePlace::FreeBag, HomePlace::Season}) {
    all.Insert(start, Grow(place, 0.1f));
    start += 0.1;
  }
  start = 0.3;
  for (const HomePlace place : {HomePlace::League, HomePlace::Inbox, HomePlace::InviteFriend,
                                HomePlace::ChampionBadge, HomePlace::TowerOfFortune, HomePlace::History,
                                HomePlace::LeftWidgets, HomePlace::RightWidgets, HomePlace::CrossPromo}) {
    all.Insert(start, Grow(place, 0.1f));
    if (place != HomePlace::Inbox && place != HomePlace::ChampionBadge)
      start += 0.1;  // the other two start together with the next place
  }
  all.Insert(0.4, Grow(HomePlace::TrophyCounter, 0.2f));  // after the champion has arrived
  all.Insert(0.5, Grow(HomePlace::Play, 0.2f));
}

Vector2 MainMenuView::HiddenBy(HomePlace drawer, const RectTransform& button) const {
  return {drawer == HomePlace::Offer ? button.Size().x : -button.Size().x, 0};
}

void MainMenuView::AddDrawer(HomePlace drawer, RectTransform& button, bool animate) {
  button.SetParent(&Place(drawer), false);
  if (animate)
    SlideButton(button, HiddenBy(drawer, button), {}, 0.8f);
  else
    button.SetOffset({});
}

void MainMenuView::AddOfferButton(RectTransform& button, bool animate, bool cyclicBehavior) {
  AddDrawer(HomePlace::Offer, button, animate);
  _offerCycle.reset();
  if (!cyclicBehavior) return;
  using State = MainMenuButtonCycleState;
  _offerCycle = std::make_unique<MainMenuButtonCycle>(button, HiddenBy(HomePlace::Offer, button),
                                                      MainMenuButtonCycle::Durations{0.75f, 0.5f, 6, 0.5f},
                                                      animate ? State::Entering : State::Exposed);
}
void MainMenuView::UnregisterOfferButtonAnimationCycle() { _offerCycle.reset(); }

void MainMenuView::RunRewardTrackPointsAnimation(int32_t pointsDelta, core::Transform& target,
                                                 std::function<void(int32_t)> individualCallback,
                                                 std::function<void()> completionCallback) {
  std::erase_if(_animators, [](const auto& ended) { return !ended; });
  float timeLeft = 0;
  for (const auto& other : _animators) timeLeft = std::max(timeLeft, other->GetAnimationTimeLeft());
  RectTransform::UpdateLayouts();
  auto& points = CurrencyAnimationBehaviour::Create(GetDepth() + 0.5f);
  _animators.emplace_back(&points);
  const Vector3 origin = Place(HomePlace::Play).Position();
  points.SetupWithTargetTransform(
      pointsDelta, {origin.x, origin.y}, target,
      [step = std::move(individualCallback)](int32_t share, Vector2) { step(share); });
  points.SetCompletionCallback([&points, completed = std::move(completionCallback)] {
    points.GetObject().Destroy();
    if (completed) completed();
  });
  points.SetDelay(timeLeft / 2);
  points.RunRewardTrackPoints();
}

void MainMenuView::Update() {
  if (_offerCycle) _offerCycle->Update(core::Time::UnscaledDelta());
  Updated();
}

void MainMenuView::OnDestroy() {
  for (const auto& points : _animators)
    if (points) points->GetObject().Destroy();
}

}  // namespace ui
