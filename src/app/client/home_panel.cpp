/*
 * Shows the player's name, trophies and currencies with a button to play, and starts matches and
 * pending replays from there. The controller hides its view while one of them runs and shows it
 * again afterwards. Ends are posted to the dispatch queue and reach OnMatchEnded or OnReplayLeft
 * from there. After a match, UpdatePlayer fetches the player again, and the cache's observers
 * bring the new numbers to the view through Show.
 */
#include "app/client/home_panel.h"

#include "app/client/find_match.h"
#include "app/client/match_screens.h"
#include "app/client/replay_player.h"
#include "engine/core/dispatch_queue.h"
#include "engine/ui/canvas.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/player/player.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/session_caches.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/theme/widgets.h"

namespace app {

namespace theme = ui::theme;

HomePanelView& HomePanelView::Create() {
  auto& view = ui::Canvas::Create("HomePanelView").GetObject().Add<HomePanelView>();
  theme::CreateBackground(view);
  // Returns the caption inside the label, because Setup later changes only the text. It reads 0
  // until then.
  const auto count = [&](std::string_view icon, core::Vector2 at) {
    ui::Image& label = theme::CreateLabel(view, icon, "0");
    theme::Place(label, at, {300, 96});
    return &theme::CaptionOf(label);
  };
  view._name = &theme::CreateTitle(view, "", 84);
  theme::Place(*view._name, {0, 420}, {960, 140});
  view._trophies = count("trophy", {-320, 240});
  view._coins = count("coin", {0, 240});
  view._gems = count("gem", {320, 240});
  auto& play = theme::CreateButton<ui::AnimatedButton>(view, ui::Localizer::Localize("home_play_button").Text,
                                                       theme::ButtonStyle::Green);
  theme::Place(play, {0, -120}, {600, 200});
  play.GetObject().name = "Play";
  // Passes the click on as the view's own event, so the controller needn't know the button.
  play.Clicked.Add<&HomePanelView::PlayClicked>(&view);
  return view;
}

void HomePanelView::Setup(const std::string& name, int32_t trophies, int64_t coins, int32_t gems) {
  _name->SetText(name);
  _trophies->SetText(ui::MetagameUtil::FormatBigNumber(trophies, 1));
  _coins->SetText(ui::MetagameUtil::FormatBigNumber(coins, 1));
  _gems->SetText(ui::MetagameUtil::FormatBigNumber(gems, 1));
}

HomePanelViewController::HomePanelViewController(const ui::Services& services, PlayedMatchOptions match,
                                                 std::shared_ptr<const ui::MetagameAudioCollection> sounds)
    : ViewControllerImplementation(HomePanelView::Create()),
      _services(services),
      _options(std::move(match)),
      _sounds(std::move(sounds)),
      _requests(_services->ExternalRequestHandler) {
  TView().PlayClicked.Add<&HomePanelViewController::OnPlay>(this);
  _services->Caches->PlayerCache->AddCacheObserverCallback<&HomePanelViewController::Show>(this);
}

HomePanelViewController::~HomePanelViewController() {
  // The request handler belongs to the services and not to this panel, so it must let go of the
  // replay player when the panel goes.
  if (_replay) _requests->ReplayRequestHandler->SetReplayHandler(nullptr);
}

void HomePanelViewController::Present() {
  const auto& replays = _requests->ReplayRequestHandler;
  if (!replays->HasPendingReplay()) return;
  // Its own screens say so: they must not end under their feet.
  const auto end = [self = core::Ref<HomePanelViewController>(this)] {
    core::DispatchQueue::Post([self] {
      if (self) self->OnReplayLeft();
    });
  };
  _replay = core::Make<ReplayPlayer>(ReplayPlayer::Surroundings{.Sounds = _sounds, .Art = _options.Art});
  // `end` is used for leaving and also handed to PlayPendingReplay. If both call it, OnReplayLeft
  // merely repeats the same assignments.
  _left = _replay->Left.Add([end](auto) { end(); });
  // The handler has to be set before the pending replay is played, since it is what plays it.
  replays->SetReplayHandler(_replay);
  TView().SetActiveStateTo(false);
  replays->PlayPendingReplay(end);
}

void HomePanelViewController::OnReplayLeft() {
  _requests->ReplayRequestHandler->SetReplayHandler(nullptr);
  _replay = nullptr;
  TView().SetActiveStateTo(true);
}

void HomePanelViewController::Show(const metagame::IMetagamePlayerCacheReadonly&) {
  // The argument isn't used: the values come from the session's player cache.
  const metagame::MetagamePlayerCache& player = *_services->Caches->PlayerCache;
  TView().Setup(player.Name(), player.Trophies(), player.SoftCurrency(), player.HardCurrency());
}

void HomePanelViewController::OnPlay() {
  // Ignores further clicks while a match exists. OnMatchEnded must therefore clear _match before
  // it calls OnPlay.
  if (_match) return;
  const auto caches = _services->Caches;
  // Works on a copy, so _options stays as given and the next match can get another tour, such as
  // one unlocked meanwhile.
  PlayedMatchOptions options = _options;
  options.TourId = caches->PlayerCache->HighestUnlockedTour().TourId;
  options.PlayerCache = caches->PlayerCache;
  options.TutorialCache = caches->TutorialCache;
  // Called later by the match, so it holds the services and the tour by value. With this option
  // set, FirstMatches::AdaptToProgress leaves the options unchanged.
  options.FindMatch = [services = _services, tour = options.TourId] { return FindMatch(services, tour); };
  _match = core::Make<PlayedMatch>(std::move(options));
  _match->Screens().Sounds = _sounds;
  // The match's own screens say so: they must not end under their feet.
  const auto end = [self = core::Ref<HomePanelViewController>(this)](bool playsAgain) {
    core::DispatchQueue::Post([self, playsAgain] {
      if (self) self->OnMatchEnded(playsAgain);
    });
  };
  _playsAgain = _match->Screens().PlayAgain.Add([end] { end(true); });
  _left = _match->Screens().Left.Add([end] { end(false); });
  TView().SetActiveStateTo(false);
}

void HomePanelViewController::OnMatchEnded(bool playsAgain) {
  _match = nullptr;
  TView().SetActiveStateTo(true);
  // Isn't awaited, so a player who plays again needn't wait for the answer. The next match may
  // then still take its tour from the cache as it was before the update.
  UpdatePlayer().Forget();
  if (playsAgain) OnPlay();
}

// With what the match has brought him.
core::Task<> HomePanelViewController::UpdatePlayer() {
  // The shared pointer keeps the caches alive during the request. Nothing after the await uses
  // `this`, so the panel may be gone by the time the answer comes.
  const auto caches = _services->Caches;
  const json::Value answer = co_await _services->ClientQueue->RequestAsync("metagame.playerHandler.getPlayer");
  metagame::UpdatePlayerCache(*caches, answer["player"]);
  // Needed for the view to change: this calls Show, which reads the updated cache.
  caches->PlayerCache->NotifyObservers();
}

}  // namespace app
