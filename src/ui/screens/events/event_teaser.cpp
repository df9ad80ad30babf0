/*
 * Builds the screen that fills in when there are no events to open: a champion in front of faint
 * rays, and a dark panel below with a title and a message. The controller picks the texts through
 * one of its SetUp methods, which needs to happen before the screen shows, as all texts start out
 * empty. Present then chooses the champion and starts the fade.
 */
#include "ui/screens/events/event_teaser.h"

#include "metagame/model/matches/metagame_tour_configs.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/list_teaser.h"
#include "ui/screens/mainhub/hub_stage.h"

namespace ui {

EventTeaserView& EventTeaserView::Create() {
  RectTransform& whole = RectTransform::Create("EventTeaserView", nullptr);
  whole.Fill();
  return CreateIn(whole, CreateStageRoom(whole));
}

EventTeaserView& EventTeaserView::CreatePage() {
  RectTransform& whole = RectTransform::Create("EventTeaserView", nullptr);
  whole.Fill();
  return CreateIn(whole, whole);
}

// The view sits on `whole` and the fade on `room`. For CreatePage both are the same object, so the
// entire view fades in.
EventTeaserView& EventTeaserView::CreateIn(RectTransform& whole, RectTransform& room) {
  auto& view = whole.GetObject().Add<EventTeaserView>();
  constexpr float panelHeight = 330;

  view._header = &theme::Pin(theme::CreateTitle(room, "", 110), {0.5f, 1}, {0, -110}, {1000, 130});
  Image& rays = theme::Pin(theme::CreateIcon(room, "rays"), {0.5f, 0.5f}, {0, 0}, {1700, 1700});
  rays.color = core::Color::White.WithAlpha(0.14f);
  // The title was created first, so the rays are moved to the front of the child order to be drawn
  // behind it.
  rays.GetTransform().SetAsFirst();
  RectTransform& stage = RectTransform::Create("Stage", &room);
  // Leaves 330 - 30 = 300 units below and 190 above. The title ends 175 below the top, and the
  // panel reaches from 40 to 370, so it covers the lowest 70 units of the champion.
  stage.Fill(0, panelHeight - 30, 0, 190);
  view._character = &CharacterPicture::Create(stage, {});
  theme::RectOf(*view._character).Fill();

  Image& panel = theme::CreatePanel(room, {}, theme::DarkPanel);
  theme::Pin(panel, {0.5f, 0}, {0, panelHeight / 2 + 40}, {1013, panelHeight});
  // Pin places the centre of a text, hence the half height. The title, 34 below the panel's top
  // and 100 high, gets its centre at -84.
  const auto text = [&](theme::Lettering lettering, float above, float height) {
    lettering.style.leastScale = 0.6f;
    return &theme::Pin(theme::CreateText(panel, "", lettering), {0.5f, 1}, {0, -above - height / 2},
                       {920, height});
  };
  view._title = text(theme::Title(72), 34, 100);
  view._message = text(theme::Plain(theme::Pale, 44).Wrapped(), 146, 150);
  view._message->GetObject().name = "Message";

  view._transitionEnter = &room.GetObject().Add<FxActionPlayer>();
  view._transitionEnter->AddAction({std::make_shared<FxAlphaEffect>(), &room.GetObject(), 0.3});
  return view;
}

void EventTeaserView::SetTexts(std::string_view header, std::string_view title,
                               const LocalizationArguments& message) {
  Localizer::ApplyLocalization(_header.Get(), header);
  Localizer::ApplyLocalization(_title.Get(), title);
  Localizer::ApplyLocalization(_message.Get(), message);
}

void EventTeaserView::ShowAnyChampion(const Services& services) {
  // Without a champion to show, the picture stays as it is.
  if (const auto champion = AnyChampion(services)) _character->Setup(*champion);
}

void EventTeaserView::TransitionEnter() { _transitionEnter->Play(); }

EventTeaserViewController::EventTeaserViewController(const Services& services)
    : ViewControllerImplementation(EventTeaserView::Create()), _services(services) {}

void EventTeaserViewController::SetUpEventsLocked(const metagame::TourConfig& minTour) {
  TView().SetTexts("events_label", "events_locked_title", {"events_locked_message", {minTour.TourNumber}});
}
void EventTeaserViewController::SetUpTournamentLocked(const metagame::TourConfig& minTour) {
  TView().SetTexts("tournaments_label", "tournaments_locked_title",
                   {"tournaments_locked_message", {minTour.TourNumber}});
}
void EventTeaserViewController::SetUpComingSoon() {
  TView().SetTexts("events_label", "events_coming_soon_title", {"events_coming_soon_message", {}});
}

void EventTeaserViewController::Present() {
  // The champion is set before the fade starts, so that it fades in with the rest.
  TView().ShowAnyChampion(_services);
  TView().TransitionEnter();
}

}  // namespace ui
