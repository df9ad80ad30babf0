#include "backend/matches/match_players.h"

#include "backend/clubs/clubs.h"
#include "backend/inventory.h"
#include "backend/matches/matchmaker.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/shared_random.h"
#include "foundation/values/string_extensions.h"
#include "metagame/model/items/item_level.h"
#include "metagame/model/metagame_config_collection.h"
#include "protos/create_match.pb.h"

namespace backend {

namespace {

int32_t IntOf(const json::Value& value) {
  return value.GetKind() == json::Kind::Int ? static_cast<int32_t>(value.Int()) : 0;
}

int32_t CountMatches(const Player& player) {
  return IntOf(player.data["numberOfWins"]) + IntOf(player.data["numberOfLosses"]);
}

// Sets how much the player's swipes are assisted, which depends on their best trophy count.
void AssistSwipes(protos::TeamPlayer& player, const configuration::SwipeAssistConfiguration& settings) {
  const auto* const segment = settings.GetSwipeAssistConfigurationSegment(player.maxtrophies());
  if (!segment || !segment->Enabled) return;
  player.mutable_swipeassistconfig()->set_maxiterations(segment->MaxIterations);
  player.mutable_swipeassistconfig()->set_reducemultiplier(segment->ReduceMultiplier);
}

}  // namespace

bool IsNewcomersMatch(const MatchKind& kind, const Player& player, const Services& services) {
  return &kind == MatchKinds().data() &&
         CountMatches(player) < services.documents.Settings().ForcedBotMatches.Quantity;
}

// Returns the bot's champion for a newcomer's match: one that every device downloads early. Empty: any.
static std::string FirstOpponent(const std::string& playersOwn, const Services& services) {
  const metagame::ItemConfigCollection& cards = *services.documents.Configs().ItemsConfig;
  std::vector<std::string> champions = services.documents.Settings().ForcedBotMatches.CharacterPool;
  std::erase_if(champions, [&](const std::string& id) {
    return !cards.HasItem(id) || !cards.GetItemConfig(id).IsCharacter();
  });
  if (champions.size() > 1) std::erase(champions, playersOwn);  // not the player's own
  if (champions.empty()) return "";
  return champions[core::SharedRandom::Range(0, static_cast<int32_t>(champions.size()))];
}

static void Show(const metagame::ClubSummary& club, protos::TeamPlayer& member) {
  member.mutable_club()->set_name(club.Name);
  member.mutable_club()->set_badge(club.Badge);
  member.mutable_club()->set_division(club.Division);
}

// Adds a card, weakened to what the match allows.
static void AddCard(protos::TeamPlayer& player, const Seeker& seeker, const std::string& id, int32_t level,
                    const Services& services) {
  const metagame::ItemConfig& card = services.documents.Configs().ItemsConfig->GetItemConfig(id);
  const bool isTooGood = card.IsString() && !seeker.allowAllStrings;
  protos::TeamPlayerItem& item = *player.add_items();
  item.set_id(isTooGood ? std::string(metagame::ItemConfigCollection::ROOKIE_STRING_ID) : id);
  item.set_level(seeker.levelCap > 0 ? metagame::ItemLevelHelper::CapForMatch(card, level, seeker.levelCap)
                                     : level);
}

// Gives `player` their cards, boosters and signature move.
static void Equip(protos::TeamPlayer& player, const Seeker& seeker, Player& account, Services& services) {
  const metagame::MetagameConfigCollection& configs = services.documents.Configs();
  Inventory inventory(account, services);
  if (!seeker.character.empty())  // for this match only
    for (metagame::DeckRecord& deck : inventory.decks)
      deck.equipped = deck.selected && deck.character == seeker.character;
  for (const match::PlayerItem& item : inventory.Lineup(seeker.levelCap))
    AddCard(player, seeker, item.Id, item.Level, services);
  if (const metagame::DeckRecord* deck = inventory.ActiveDeck(); deck && !deck->skin.empty())
    player.set_skinid(deck->skin);
  for (const auto& [id, booster] : inventory.boosters) {
    if (!booster.IsEquipped || booster.Quantity < 1) continue;
    protos::TeamPlayerBooster& equipped = *player.add_boosters();
    equipped.set_id(id);
    equipped.set_amountavailable(booster.Quantity);
  }
  player.mutable_signaturemove()->set_id(std::string(foundation::kEmptyUuid));
  const metagame::SignatureMoveConfig* move =
      services.documents.Settings().SignatureMovesConfiguration.Enabled
          ? configs.SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(player.items(0).id())
          : nullptr;
  if (const int32_t level = move ? inventory.SignatureMoveLevel(move->Id) : -1; level >= 0) {
    player.mutable_signaturemove()->set_id(move->Id);
    const metagame::TourConfig& tour = configs.TourConfig->GetTourById(seeker.tour);
    player.mutable_signaturemove()->set_level(tour.CapLevel > 0 ? std::min(level, tour.SignatureMoveCapLevel)
                                                                : level);
  }
}

protos::TeamPlayer DescribePlayer(const Seeker& seeker, Services& services) {
  Player* account = services.players.Find(seeker.playerId);
  if (!account) throw core::OutOfRange("there is no player " + seeker.playerId);
  // Another player's search may begin this match, so the documents must be this player's.
  const Documents::Reading reading(services.documents, DocumentsVersionOf(*account));
  const Wallet wallet(*account);
  protos::TeamPlayer player;
  player.set_privateid(json::ToText(account->data["privateId"]));
  player.set_publicid(account->id);
  player.set_name(json::ToText(account->data["name"]));
  player.set_accesstoken(seeker.accessToken);
  player.set_numberofmatches(CountMatches(*account));
  player.set_trophies(static_cast<int32_t>(wallet.Balance("trophies")));
  player.set_maxtrophies(std::max(player.trophies(), static_cast<int32_t>(wallet.Balance("maxTrophies"))));
  player.set_hardcurrency(static_cast<int32_t>(wallet.Balance("hardCurrency")));
  player.set_tourid(seeker.tour);
  player.set_skinid(std::string(foundation::kEmptyUuid));
  player.set_mu(account->data.At("mu").Real());
  player.set_sigma(account->data.At("sigma").Real());
  if (const auto club = Clubs(services).Of(*account)) Show(*club, player);
  Equip(player, seeker, *account, services);
  AssistSwipes(player, services.documents.Settings().SwipeAssistConfiguration);
  return player;
}

protos::TeamPlayer MakeBot(const Seeker& seeker, const protos::TeamPlayer& opponent, Services& services) {
  const Player& player = *services.players.Find(seeker.playerId);
  const Documents::Reading reading(services.documents, DocumentsVersionOf(player));
  const Population& population = services.population;
  const int32_t place = Population::CountAbove(opponent.trophies()), reach = std::max(5, place / 20);
  const int32_t first = std::max(place - reach, 1), last = std::min(place + reach, Population::kSize);
  const MatchmakingSettings::BotSkill skill =
      MatchmakingSettings::Read(services.documents)
          .SkillFor(seeker.isWelcome ? 0 : opponent.trophies(), seeker.levelCap);
  Population::Inhabitant inhabitant;
  std::vector<Population::Card> deck;
  for (int tries = 0; tries < 20; ++tries) {
    inhabitant = population.At(core::SharedRandom::Range(first, last + 1));
    deck = population.DeckOf(inhabitant, skill.metadata.cardLevel);
    if (deck.at(0).id != opponent.items(0).id()) break;  // not the player's own champion
  }
  if (IsNewcomersMatch(*seeker.kind, player, services))
    if (const std::string champion = FirstOpponent(opponent.items(0).id(), services); !champion.empty())
      deck.at(0).id = champion;
  protos::TeamPlayer bot;
  bot.set_botskill(skill.skill);
  bot.mutable_signaturemove()->set_id(std::string(foundation::kEmptyUuid));
  bot.set_publicid(std::string(foundation::kEmptyUuid));
  bot.set_name(inhabitant.name);
  bot.set_numberofmatches(inhabitant.trophies);  // who wins often has played often
  bot.set_trophies(inhabitant.trophies);
  bot.set_maxtrophies(inhabitant.trophies);
  bot.set_tourid(seeker.tour);
  bot.set_skinid(std::string(foundation::kEmptyUuid));
  bot.set_mu(opponent.mu());
  bot.set_sigma(opponent.sigma());
  for (const Population::Card& card : deck) {  // the cards' levels show how well the bot plays
    const metagame::ItemConfig& config = services.documents.Configs().ItemsConfig->GetItemConfig(card.id);
    const int32_t shown =
        skill.metadata.cardLevel > 0 ? skill.metadata.cardLevel : config.GetDisplayLevel(card.level);
    AddCard(bot, seeker, card.id, config.GetCappedLevel(config.GetMaxLevel(), shown), services);
  }
  const metagame::SignatureMoveConfig* move =
      services.documents.Configs().SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(deck.at(0).id);
  if (move && !foundation::IsEmptyUuid(opponent.signaturemove().id())) {  // same level as the player's move
    bot.mutable_signaturemove()->set_id(move->Id);
    bot.mutable_signaturemove()->set_level(std::min(opponent.signaturemove().level(), move->GetMaxLevel()));
  }
  Show(population.ClubSummaryAt(inhabitant.club), bot);
  return bot;
}

}  // namespace backend
