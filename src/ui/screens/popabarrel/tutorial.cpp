/*
 * Plays a short sequence of picture pages, with one coach message for each. The view builds its
 * pages up front from tables of icons and then only switches between them. The controller queues a
 * page change and a message per text on a storyboard, and a last step that stores the tutorial as
 * seen. Leaving takes two stages: Finish notes the end and dismisses the screen, and Destroy then
 * tells the listeners.
 */
#include "ui/screens/popabarrel/tutorial.h"

#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/tutorial/storyboard.h"
#include "ui/theme/widgets.h"

namespace ui {

namespace {

// One icon on a page. Size is both its width and its height, and Turn rotates it about the z axis.
struct Prop {
  const char* Icon;
  core::Vector2 At;
  float Size, Turn = 0;
};

constexpr Prop kIntro[] = {{"barrel", {-290, 330}, 300, 5},
                           {"barrel", {290, 330}, 300, -5},
                           {"barrel", {0, 420}, 320},
                           {"ball", {60, 20}, 130}};
constexpr Prop kBarrels[] = {{"barrel", {0, 330}, 460, -10},
                             {"ball", {-250, 150}, 140},
                             {"coins", {300, 470}, 190},
                             {"gems", {330, 200}, 190},
                             {"silver_bag", {-310, 480}, 200}};
constexpr Prop kBomb[] = {{"bomb", {0, 300}, 480}, {"glow", {0, 300}, 760}};
constexpr Prop kBombBox[] = {{"bomb_box", {160, 360}, 420}, {"bomb", {-270, 140}, 220, -14}};
// The index here is the number that SetPage takes, and the text with the same index in Present
// explains the page. The assertion there compares just the counts, so reorder both lists together.
constexpr std::span<const Prop> kPages[] = {kIntro, kBarrels, kBomb, kBombBox};

}  // namespace

PopABarrelTutorialView& PopABarrelTutorialView::Create() {
  auto& view = Canvas::Create("PopABarrelTutorialView").GetObject().Add<PopABarrelTutorialView>();
  theme::CreateBackground(view, Surface(Fill{theme::Rgb(0x2C8BF0), theme::Rgb(0x0E2F8A)}));
  for (const std::span<const Prop> props : kPages) {
    RectTransform& page = RectTransform::Create("Page", &view.GetTransform());
    page.Fill();
    theme::Place(theme::CreateIcon(page, "rays"), {0, 300}, {1300, 1300}).color =
        core::Color::White.WithAlpha(0.16f);
    for (const Prop& prop : props)
      theme::Place(theme::CreateIcon(page, prop.Icon), prop.At, {prop.Size, prop.Size})
          .GetTransform()
          .SetLocalRotation(core::Quaternion::Euler({0, 0, prop.Turn}));
    view._pages.push_back(&page.GetObject());
  }
  // Has to follow the loop, as SetPage reaches only the pages already in the list.
  view.SetPage(0);
  return view;
}

// Switches on the page whose index matches and switches off the rest: 2 leaves the bomb page alone
// on show. A number outside the list would hide them all.
void PopABarrelTutorialView::SetPage(int page) {
  for (int i = 0; const auto& one : _pages) one->SetActive(i++ == page);
}

PopABarrelTutorialViewController::PopABarrelTutorialViewController(const Services& services)
    : ViewControllerImplementation(PopABarrelTutorialView::Create()), _services(services) {}

void PopABarrelTutorialViewController::Present() {
  static constexpr const char* texts[] = {"pop_a_barrel_tutorial_intro", "pop_a_barrel_tutorial_barrels",
                                          "pop_a_barrel_tutorial_bomb", "pop_a_barrel_tutorial_bombbox"};
  static_assert(std::size(texts) == std::size(kPages));
  _storyboard = &StoryboardPresenter::Begin(_services, *this).Delay(0.1f);
  for (int page = 0; const char* text : texts) {
    // Captures the page by value, because the step runs later, when the loop's counter has moved
    // on.
    _storyboard->ThenExecute([this, page] { TView().SetPage(page); })
        .ThenShowMessage({.Text = Localizer::Localize(text),
                          .MessagePosition = CoachMessage::Position::Bottom,
                          .HidesOverlay = true});
    ++page;
  }
  // Reached only after the last message. The back key calls Finish directly and so skips SetSeen.
  _storyboard->ThenExecute([this] {
    _services->Caches->PlayerCache->SetSeen(metagame::MetagamePlayerCache::Seen::PopABarrelTutorial);
    Finish();
  });
  _storyboard->Run();
}

void PopABarrelTutorialViewController::Finish() {
  _hasFinished = true;
  SelfDismiss();
}

// The steps hold a bare pointer to this controller, so the storyboard is stopped here. It is still
// null if Present has not run. Clearing the flag while reading it raises Finished at most once per
// Finish, and not at all if the screen goes away without one.
void PopABarrelTutorialViewController::Destroy() {
  ViewControllerImplementation::Destroy();
  if (_storyboard) _storyboard->Stop();
  if (std::exchange(_hasFinished, false)) Finished.Raise();
}

}  // namespace ui
