#include "ui/screens/mainhub/home/play_button.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/mainhub/hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/theme/widgets.h"

namespace ui {

static AnimatedButton& CreatePlayButton(RectTransform& place) {
  auto& button = theme::CreateButton<AnimatedButton>(place, Localizer::Localize("home_play_button").Text,
                                                     theme::ButtonStyle::Green);
  button.GetObject().name = "Play";
  button.SoundType = ButtonSoundType::Play;
  button.GetObject().Get<Image>()->surface.Round(44);
  theme::RectOf(button).Fill();
  theme::Dress(theme::CaptionOf(button), theme::Caption(theme::ButtonStyle::Green, 96));
  return button;
}

PlayButton::PlayButton(const HubRef& hub, MainMenuView& home)
    : HomePart(hub), _buttonPlay(&CreatePlayButton(home.Place(HomePlace::Play))) {
  _buttonPlay->Clicked.Add<&PlayButton::OnPlay>(this);
}

void PlayButton::OnPlay() {
  if (!_hub->Home->IsStartingMatch) Play().Forget();
}

core::Task<> PlayButton::Play() {
  _hub->Home->IsStartingMatch = true;
  const std::string tour = _hub->Services->Caches->PlayerCache->HighestUnlockedTour().TourId;
  const core::Task<> match = _hub->Matches->Play(tour);
  co_await _hub->Hub->HideDuring(match);
  _hub->Home->IsStartingMatch = false;
}

}  // namespace ui
