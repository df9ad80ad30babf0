#include "app/client/online_delegate.h"

#include "app/client/client_bundles.h"
#include "app/client/client_matches.h"
#include "app/client/local_matchmaking_client.h"
#include "app/server/server_delegate.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/fields.h"
#include "foundation/security/unique_id.h"
#include "foundation/values/string_extensions.h"
#include "match/assembly/local/local_match.h"
#include "match/assembly/matchmaking/local_gameplay_match_factory.h"
#include "match/netcode/messages/gameplay_features_cheat_message.h"
#include "match/simulation/cheats/gameplay_cheats_applier.h"
#include "match/simulation/config/gameplay_content.h"
#include "match/simulation/config/serve_rules.h"
#include "metagame/model/metagame_config_collection.h"
#include "presentation/assembly/match_art.h"
#include "session/remote_settings.h"
#include "ui/cards/build_deck.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/match/enter_match.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/matchmaking/matchmaking_view.h"

using json::Optional;

FIELDS(app::OnlineScene::Player, {"name", &R::name}, {"skillLevel", &R::skillLevel, Optional},
       {"deckLevel", &R::deckLevel}, {"deck", &R::deck}, {"boosters", &R::boosters}, {"skin", &R::skin})
FIELDS(app::OnlineScene, {"tourId", &R::tourId}, {"slowdownFactor", &R::slowdownFactor},
       {"emulateMatchmaking", &R::emulateMatchmaking}, {"matchmakingTime", &R::matchmakingTime},
       {"playAsPlayerB", &R::playAsPlayerB}, {"pointsToWinMatch", &R::pointsToWinMatch},
       {"alternateServe", &R::alternateServe}, {"fixedServingPlayer", &R::fixedServingPlayer},
       {"arena", &R::arena}, {"player", &R::player}, {"bot", &R::bot})

namespace app {

OnlineScene OnlineScene::Read(const json::Value& fields) {
  auto scene = json::Read<OnlineScene>(fields, json::Strict, "OnlineScene");
  if (scene.pointsToWinMatch < 1) throw core::Argument("a match needs a point to win");
  if (scene.fixedServingPlayer != 1 && scene.fixedServingPlayer != 2)
    throw core::Argument("player 1 or 2 serves");
  return scene;
}

namespace {

// The local player in matches without a back end.
constexpr const char *kPublicId = "26833054-04cf-4c1d-8d8d-673fcf285eaa",
                     *kAccessToken = "b4b5a4a1-5d0c-4c1e-8c57-0c1f5c0c9a11";

void SetUp(protos::TeamPlayer& player, const OnlineScene::Player& scene, const std::string& tourId,
           const metagame::ItemConfigCollection& cards) {
  player.set_name(scene.name);
  player.set_tourid(tourId);
  player.set_mu(1000);
  player.set_sigma(333);
  player.set_skinid(scene.skin.empty() ? std::string(foundation::kEmptyUuid) : scene.skin);
  for (const std::string& id : scene.deck) {
    protos::TeamPlayerItem& item = *player.add_items();
    item.set_id(id);
    item.set_level(cards.GetItemConfig(id).IsString() ? 0 : scene.deckLevel);
  }
  for (const auto& [id, amount] : scene.boosters) {
    protos::TeamPlayerBooster& booster = *player.add_boosters();
    booster.set_id(id);
    booster.set_amountavailable(amount);
  }
}

protos::CreateMatchArg BuildMatchmakingResponse(const OnlineScene& scene,
                                                const metagame::ItemConfigCollection& cards) {
  protos::CreateMatchArg match;
  match.set_matchid(foundation::UniqueId::Generate().ToString());
  match.set_tourid(scene.tourId);
  match.set_slowdownfactor(scene.slowdownFactor);
  match.set_roomindex(1);
  protos::TeamPlayer &player = scene.playAsPlayerB ? *match.add_teamb() : *match.add_teama(),
                     &bot = scene.playAsPlayerB ? *match.add_teama() : *match.add_teamb();
  SetUp(player, scene.player, scene.tourId, cards);
  player.set_publicid(kPublicId);
  SetUp(bot, scene.bot, scene.tourId, cards);
  bot.set_publicid(std::string(foundation::kEmptyUuid));
  bot.set_botskill(scene.bot.skillLevel);
  return match;
}

}  // namespace

// The screen on which players wait for an opponent, for a player without an account.
class ShownSearch {
 public:
  ShownSearch(ui::MatchFrame& frame, const OnlineScene& scene, std::function<void()> cancel) : _scene(scene) {
    ui::MatchmakingView& view = _screen->TView();
    view.SetupPlayer({.Name = scene.player.name}, LookOf(scene.player));
    view.SetCharacterPool({LookOf(scene.player), LookOf(scene.bot)});
    view.SetEstimatedTime(scene.matchmakingTime);
    _cancelling = view.CancelClicked.Add(std::move(cancel));
    frame.DismissLoading(ui::MatchFrame::Search);
    frame.Present(_screen);
  }

  void OnFound() const { _screen->TView().HideCancelForever(); }

  core::Task<> ShowOpponent(const match::ClientMatch::Settings& match) const {
    const bool isFirst = match.Match.P1.PlayerId == match.PublicId;
    const match::PlayerGameplayProfile &player = isFirst ? match.Match.P1 : match.Match.P2,
                                       &opponent = isFirst ? match.Match.P2 : match.Match.P1;
    return _screen->TView().ShowOpponent({.Name = player.Name}, {.Name = opponent.Name}, LookOf(_scene.bot),
                                         LineupOf(player), LineupOf(opponent),
                                         static_cast<float>(_scene.slowdownFactor));
  }

 private:
  static assets::Look LookOf(const OnlineScene::Player& player) {
    return ClientBundles::BuiltInArt()->Items->GetLook(player.deck, player.skin);
  }
  static ui::MatchmakingView::Lineup LineupOf(const match::PlayerGameplayProfile& player) {
    const auto& configs = *MatchContent().Server.Configs;
    const auto deck = ui::BuildDeck(player.EquippedItems, configs.ItemsConfig,
                                    MatchContent().Server.Gameplay->Configuration);
    return {ui::GetDeckAttributes(*deck, configs.AttributesConfig, metagame::AttributeSelect::Regular)};
  }

  using Screen = ui::ViewControllerImplementation<ui::MatchmakingView>;
  const OnlineScene& _scene;
  core::Connection _cancelling;
  const std::shared_ptr<Screen> _screen = core::Make<Screen>(ui::MatchmakingView::Create());
};

OnlineDelegate::OnlineDelegate(OnlineScene scene)
    : LocalServer([this](match::ServerMatch::Settings& match) {
        SetRules(match.Match, match.Terrain, match.Services);
      }),
      _scene(std::move(scene)),
      _configCollection(std::make_shared<const metagame::MetagameConfigCollection>(
          metagame::MetagameConfigCollection::Offline())) {
  if (!_scene.arena.empty() && !_configCollection->TourConfig->TourExists(_scene.arena))
    throw core::Argument("there is no arena " + _scene.arena);
}

void OnlineDelegate::SetRules(match::MatchData& match, match::TerrainType& terrain,
                              core::Services& services) const {
  match.PointsToWinGame = _scene.pointsToWinMatch;
  if (!_scene.alternateServe) {
    const match::PlayerGameplayProfile& player =
        match.P1.Id == _scene.fixedServingPlayer ? match.P1 : match.P2;
    services.Provide(std::make_shared<match::ServingPlayer>(match::ServingPlayer{player.Id, player.Team}));
  }
  if (_scene.arena.empty()) return;
  match.TourId = _scene.arena;
  terrain = _configCollection->TourConfig->GetTerrainTypeByTourId(_scene.arena);
}

core::Task<match::ClientMatch::Settings> OnlineDelegate::FindMatch(ui::MatchFrame& frame) {
  const auto factory = std::make_shared<match::LocalGameplayMatchFactory>(
      *_configCollection, [](const std::string& name) { return ui::Localizer::Localize(name).Text; });
  const LocalMatchmakingClient::Settings settings{
      .Port = static_cast<uint16_t>(Server().Port()),
      .MatchmakingTime = _scene.emulateMatchmaking ? _scene.matchmakingTime : 0,
      .AccessToken = kAccessToken,
      .Match = BuildMatchmakingResponse(_scene, *_configCollection->ItemsConfig)};
  const auto matchmaking =
      std::make_shared<LocalMatchmakingClient>(Server().LocalRemote(), factory, kPublicId, settings);
  std::unique_ptr<ShownSearch> search;
  if (_scene.emulateMatchmaking)
    search =
        std::make_unique<ShownSearch>(frame, _scene, [matchmaking] { matchmaking->CancelMatch().Forget(); });
  const json::Value payment = json::Object({{"paymentMethod", "SoftCurrency"}});
  const metagame::FoundMatch found = co_await matchmaking->RequestMatch(_scene.tourId, payment, nullptr);
  if (search) search->OnFound();
  SetClient(found.Client);
  const auto cheat = [client = found.Client.get(), matchId = found.Data.Match.MatchId] {
    match::GameplayCheatsApplier(session::Settings())
        .ApplyCheats(kAccessToken, matchId, kPublicId,
                     [&](const auto& cheats) { client->SendGameplayFeaturesCheatMessage(cheats); });
  };
  const auto entering = ui::EnterMatch(found, kPublicId, kAccessToken, _configCollection, cheat);
  co_await entering.Ended();
  if (entering.IsCancelled()) throw core::InvalidOperation("the server has given the match up");
  match::ClientMatch::Settings match = entering.Get();
  SetRules(match.Match, match.Terrain, match.Services);
  if (search) co_await search->ShowOpponent(match);
  co_return match;
}

}  // namespace app
