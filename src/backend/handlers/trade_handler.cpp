#include "backend/draw.h"
#include "backend/handlers/handlers.h"
#include "backend/inventory.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "foundation/time/date_extensions.h"
#include "foundation/values/string_extensions.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::ItemConfig;
using metagame::ItemConfigCollection;
using metagame::ItemRarity;
using metagame::TradeOptionType;

namespace {

constexpr int32_t kMaxOptions = 3;  // of a trade

struct Times {
  int32_t refresh = 0, premiumRefresh = 0, tolerance = 0;  // seconds
};

// A player's trade, stored in their document as clients read it. Once an option is taken, the trade is locked
// until its time is over or the player buys the next one.
class Trade {
 public:
  Trade(Player& player, std::string_view section, Times times, std::vector<int32_t> costs, Services& services)
      : data(player.data[section].IsObject() ? player.data[section] : json::Object()),
        _player(player),
        _section(section),
        _times(times),
        _costs(std::move(costs)),
        _services(services) {}

  json::Value data;

  bool HasEnded(int32_t tolerance = 0) const {
    const bool isPremium = Wallet(_player).HasPremium(_services.clock);
    const json::Value& end = data[isPremium ? "validUntilPremium" : "validUntil"];
    return !end.IsText() ||
           foundation::SecondsSinceStringDate(end.Text()) + tolerance < _services.clock.Now();
  }
  bool IsLocked() const { return data["locked"] == json::Value(true); }
  bool IsOffered() const {
    return data["hasMaxedCard"] == json::Value(true) && data["tradeOptions"].Size() > 0;
  }
  bool HasNext() const { return data["tradeClaims"].Int() < std::ssize(_costs); }

  void Renew() {
    data = json::Object({{"tradeClaims", 0},
                         {"tradeCost", 0},
                         {"locked", false},
                         {"validUntil", _services.clock.TimestampIn(_times.refresh)},
                         {"validUntilPremium", _services.clock.TimestampIn(_times.premiumRefresh)}});
  }
  void CheckOpen() const {  // tolerates players who opened the trade just before its end
    if (HasEnded(_times.tolerance) || IsLocked() || !IsOffered())
      throw Refusal(TarrowCodes::Forbidden, "there is no trade now");
  }
  void BuyNext() {
    if (HasEnded() || !IsLocked() || !HasNext())
      throw Refusal(TarrowCodes::Forbidden, "there is no next trade");
    Wallet(_player).Pay("hardCurrency", data["tradeCost"].Int());
    data.Set("locked", false);
  }
  // Takes what the player gives, and grants the option that they chose.
  void Take(const Request& request, const std::string& paidWith, int32_t quantity) {
    const std::string chosen = request.parameters.Text("tradeOptionID");
    const std::span options = data["tradeOptions"].Items();
    const auto option = std::ranges::find_if(
        options, [&](const json::Value& one) { return one["id"] == json::Value(chosen); });
    if (option == options.end()) throw Refusal(TarrowCodes::NotFound, "there is no such option");
    if ((*option)["itemId"] == json::Value(paidWith))
      throw Refusal(TarrowCodes::UnprocessableEntity, "you would get what you give");
    Wallet wallet(_player);
    wallet.Take(_services, paidWith, quantity);
    wallet.Grant(
        _services,
        json::Array({json::Object({{"id", (*option)["itemId"]}, {"quantity", (*option)["quantity"]}})}));
    const int64_t claims = data["tradeClaims"].Int() + 1;
    data.Set("tradeClaims", claims);
    data.Set("tradeCost", claims < std::ssize(_costs) ? _costs[claims] : 0);
    data.Set("locked", true);
  }
  // Returns the trade for the client, or null if the player has never had anything to trade.
  json::Value Save() {
    if (!IsOffered() && !_player.data[_section].IsObject()) return {};
    _player.data.Set(_section, data);
    return data;
  }

 private:
  Player& _player;
  const std::string _section;
  const Times _times;
  const std::vector<int32_t> _costs;
  Services& _services;
};

// Adds no option for a quantity of 0: the player would give cards or strings for nothing.
void AddOption(json::Value& options, const std::string& itemId, TradeOptionType type, int32_t quantity) {
  if (quantity < 1) return;
  options.Add(json::Object({{"id", std::to_string(options.Items().size())},
                            {"itemId", itemId},
                            {"tradeOptionType", static_cast<int32_t>(type)},
                            {"quantity", quantity}}));
}

// Adds up to `count` of these items, drawn at random.
void AddItems(json::Value& options, int32_t count, std::vector<const ItemConfig*> items, int32_t quantity,
              PrizeRandom& random) {
  for (int32_t i = 0; i < count && !items.empty(); ++i) {
    const auto drawn = items.begin() + static_cast<ptrdiff_t>(random.NextDouble() * double(items.size()));
    AddOption(options, (*drawn)->Id, TradeOptionType::Item, quantity);
    items.erase(drawn);
  }
}

// Spare copies of cards that can't be upgraded any more, for others of their rarity

int32_t QuantityOf(const std::vector<metagame::MaxedCardTradeOptionConfig>& options, ItemRarity rarity) {
  const auto option = std::ranges::find(options, rarity, &metagame::MaxedCardTradeOptionConfig::Rarity);
  return option == options.end() ? 0 : option->Quantity;
}

struct Payment {
  const ItemConfig* card = nullptr;  // null: the player has nothing to give
  std::string paidWith;              // the card, or wildcards of its rarity
  int32_t quantity = 0;
};

// Players with too few spare copies may give wildcards.
Payment FindPayment(const Inventory& inventory, const metagame::MetagameConfigCollection& configs) {
  const ItemConfigCollection& cards = *configs.ItemsConfig;
  for (const bool withWildcards : {false, true})
    for (const auto& [id, card] : inventory.items) {
      if (!cards.HasItem(id) || cards.IsSecondary(id)) continue;
      const ItemConfig& config = cards.GetItemConfig(id);
      const metagame::MetagameItemInfo& info = config.MetagameInfo;
      const int32_t price = QuantityOf(configs.MaxedCardTradeConfig->MinExceedingQuantity, info.Rarity);
      if (price < 1 || !info.HasUpgrades() || !info.IsMaxLevel(card.Level)) continue;
      const std::string wildcard(WildcardOf(info.Rarity));
      const auto wildcards = inventory.boosters.find(wildcard);
      if (!withWildcards && card.CopiesOwned >= price) return {&config, id, price};
      if (withWildcards && wildcards != inventory.boosters.end() && wildcards->second.Quantity >= price)
        return {&config, wildcard, price};
    }
  return {};
}

// Returns the id of what an option gives, or an empty one if games can't show the option.
std::string IdOf(const metagame::MaxedCardTradeFallbackOptionConfig& option) {
  switch (option.Type) {
    case TradeOptionType::Item: return option.Id;
    case TradeOptionType::SoftCurrency: return "softCurrency";
    case TradeOptionType::HardCurrency: return "hardCurrency";
    default: return "";
  }
}

void OfferCards(Trade& trade, const Inventory& inventory, Wallet wallet, Services& services) {
  const metagame::MetagameConfigCollection& configs = services.documents.Configs();
  Payment payment = FindPayment(inventory, configs);
  json::Value options = json::Array();
  if (payment.card) {
    const ItemRarity rarity = payment.card->MetagameInfo.Rarity;
    std::vector<const ItemConfig*> cards = CardsInBags(services, rarity, wallet.HighestTour(services).TourId);
    std::erase_if(cards, [&](const ItemConfig* card) { return inventory.HasAtHighestLevel(*card); });
    AddItems(options, kMaxOptions, cards, QuantityOf(configs.MaxedCardTradeConfig->TradeOptions, rarity),
             services.random);
    for (const auto& other : configs.MaxedCardTradeConfig->FallbackOptions)
      if (const std::string id = IdOf(other); !id.empty() && std::ssize(options.Items()) < kMaxOptions)
        AddOption(options, id, other.Type, other.Quantity);
    if (options.Size() == 0) payment = {};  // players couldn't leave the choice between no options
  }
  const bool withWildcards = payment.card && payment.paidWith != payment.card->Id;
  trade.data.Set("hasMaxedCard", payment.card != nullptr);
  trade.data.Set("playerItemId", payment.card ? std::string_view(payment.card->Id) : foundation::kEmptyUuid);
  trade.data.Set("playerItemQuantity", payment.quantity);
  trade.data.Set("paidWithWildcards", withWildcards);
  trade.data.Set("wildcardBoosterId", withWildcards ? payment.paidWith : "");
  trade.data.Set("tradeOptions", std::move(options));
}

void AddCardTrades(Routes& routes, Services& services) {
  const auto tradeOf = [&services](const Request& request) {
    const metagame::MetagameMaxedCardTradeConfig& config = *services.documents.Configs().MaxedCardTradeConfig;
    return Trade(request.Asker(), "maxedCardTrade",
                 {config.RefreshTime, config.PremiumRefreshTime, config.RefreshTimeTolerance},
                 config.ClaimCostProgression, services);
  };
  const auto offer = [&services](Trade& trade, Player& player) {
    OfferCards(trade, Inventory(player, services), Wallet(player), services);
  };
  // A locked trade names the card to give in the next one. Without such a card, the next one can't be bought.
  const auto announceNext = [&services](Trade& trade, Player& player) {
    const Payment next =
        trade.HasNext() ? FindPayment(Inventory(player, services), services.documents.Configs()) : Payment();
    if (next.card)
      trade.data.Set("playerItemId", next.card->Id);
    else
      trade.data.Remove("playerItemId");
  };
  const auto payment = [](const Trade& trade) {
    const bool withWildcards = trade.data["paidWithWildcards"] == json::Value(true);
    return std::pair(trade.data[withWildcards ? "wildcardBoosterId" : "playerItemId"].Text(),
                     static_cast<int32_t>(trade.data["playerItemQuantity"].Int()));
  };
  const auto canPay = [&services, payment](const Trade& trade, Player& player) {
    const Inventory inventory(player, services);
    const auto [id, quantity] = payment(trade);
    const auto card = inventory.items.find(id);
    const auto wildcard = inventory.boosters.find(id);
    return (card != inventory.items.end() && card->second.CopiesOwned >= quantity) ||
           (wildcard != inventory.boosters.end() && wildcard->second.Quantity >= quantity);
  };

  routes.Add("metagame.maxedCardsTradeHandler.preparePlayerMaxedCardTrade", [=](const Request& request) {
    Trade trade = tradeOf(request);
    const bool isNew = trade.HasEnded();
    if (isNew) trade.Renew();
    if (trade.IsLocked())
      announceNext(trade, request.Asker());
    else if (isNew || !trade.IsOffered() || !canPay(trade, request.Asker()))
      offer(trade, request.Asker());
    return trade.Save();
  });
  routes.Add("metagame.maxedCardsTradeHandler.openPlayerMaxedCardTradeBag", [=](const Request& request) {
    const Trade trade = tradeOf(request);
    trade.CheckOpen();
    return trade.data;
  });
  routes.Add("metagame.maxedCardsTradeHandler.confirmPlayerMaxedCardTradeOption",
             [=](const Request& request) {
               Trade trade = tradeOf(request);
               trade.CheckOpen();
               const auto [id, quantity] = payment(trade);
               trade.Take(request, id, quantity);
               announceNext(trade, request.Asker());
               return trade.Save();
             });
  routes.Add("metagame.maxedCardsTradeHandler.buyRefreshPlayerMaxedCardTrade", [=](const Request& request) {
    Trade trade = tradeOf(request);
    trade.BuyNext();
    offer(trade, request.Asker());
    if (!trade.IsOffered()) throw Refusal(TarrowCodes::Forbidden, "you have nothing to trade");
    return trade.Save();
  });
}

// Strings of which players have many

void AddStringTrades(Routes& routes, Services& services) {
  const auto settings = [&services] { return services.documents.Settings().StringTradeConfiguration; };
  const auto tradeOf = [&services, settings](const Request& request) {
    const configuration::StringTradeConfiguration strings = settings();
    return Trade(
        request.Asker(), "stringTrade",
        {strings.RefreshTimeInt(), strings.PremiumRefreshTimeInt(), strings.RefreshTimeToleranceInt()},
        strings.ClaimCostProgression, services);
  };
  const auto canGive = [&services, settings](const Inventory& inventory, const std::string& id) {
    const configuration::StringTradeConfiguration strings = settings();
    const ItemConfigCollection& items = *services.documents.Configs().ItemsConfig;
    const auto held = inventory.items.find(id);
    return held != inventory.items.end() && items.HasItem(id) && items.GetItemConfig(id).IsString() &&
           id != ItemConfigCollection::ROOKIE_STRING_ID &&
           held->second.CopiesOwned >= strings.ExceedingQuantity &&
           !std::ranges::count(strings.SpecialStringsNotAllowedToTrade, id);
  };
  const auto offer = [&services, settings, canGive](Trade& trade, Player& player) {
    const configuration::StringTradeConfiguration strings = settings();
    const Inventory inventory(player, services);
    json::Value options = json::Array();
    if (strings.Enabled && std::ranges::any_of(inventory.items, [&](const auto& item) {
          return canGive(inventory, item.first);
        }))
      AddItems(options, std::clamp(strings.OptionsQuantity, 1, kMaxOptions), StringsInBags(services),
               strings.ReceiveQuantity, services.random);
    const bool hasString = options.Size() > 0;
    trade.data.Set("hasMaxedCard", hasString);
    trade.data.Set("pending", hasString);
    trade.data.Set("opened", false);
    trade.data.Set("tradeOptions", std::move(options));
  };

  routes.Add("metagame.stringTradeHandler.preparePlayerStringTrade", [=](const Request& request) {
    Trade trade = tradeOf(request);
    const bool isNew = trade.HasEnded();
    if (isNew) trade.Renew();
    if (isNew || (!trade.IsLocked() && !trade.IsOffered())) offer(trade, request.Asker());
    return trade.Save();
  });
  // The string that the player gives must not be among the options: another one takes its place.
  routes.Add("metagame.stringTradeHandler.openPlayerStringTradeBag", [=, &services](const Request& request) {
    Trade trade = tradeOf(request);
    trade.CheckOpen();
    if (trade.data["opened"] == json::Value(true)) return trade.data;
    trade.data.Set("opened", true);
    const json::Value& given = request.parameters["stringToLoseID"];
    const json::Value former = trade.data["tradeOptions"];
    std::vector<const ItemConfig*> others = StringsInBags(services);
    std::erase_if(others, [&](const ItemConfig* string) {
      return given == json::Value(string->Id) ||
             std::ranges::count(former.Items(), json::Value(string->Id),
                                [](const json::Value& option) { return option["itemId"]; }) > 0;
    });
    json::Value options = json::Array();
    for (json::Value option : former.Items()) {
      if (option["itemId"] == given && !others.empty())
        option.Set("itemId", others[services.random.Next() % others.size()]->Id);
      options.Add(std::move(option));
    }
    trade.data.Set("tradeOptions", std::move(options));
    return trade.Save();
  });
  routes.Add("metagame.stringTradeHandler.confirmPlayerStringTradeOption",
             [=, &services](const Request& request) {
               Trade trade = tradeOf(request);
               trade.CheckOpen();
               const std::string given = request.parameters.Text("stringToLoseID");
               if (!canGive(Inventory(request.Asker(), services), given))
                 throw Refusal(TarrowCodes::UnprocessableEntity, "you can't give that string");
               trade.Take(request, given, settings().LoseQuantity);
               if (!trade.HasNext()) trade.data.Remove("pending");
               return trade.Save();
             });
  routes.Add("metagame.stringTradeHandler.buyRefreshPlayerStringTrade", [=](const Request& request) {
    Trade trade = tradeOf(request);
    trade.BuyNext();
    offer(trade, request.Asker());
    if (!trade.IsOffered()) throw Refusal(TarrowCodes::Forbidden, "you have nothing to trade");
    return trade.Save();
  });
}

}  // namespace

void AddTradeHandler(Routes& routes, Services& services) {
  AddCardTrades(routes, services);
  AddStringTrades(routes, services);
  routes.Add("metagame.featuredStringsHandler.getFeaturedStrings", [&services](const Request&) {
    return json::Object(
        {{"featuredStrings", WithTimes(services.documents.Content("featured_strings"), services.clock)}});
  });
}

}  // namespace backend
