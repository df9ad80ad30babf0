/*
 * Shows and changes a player's coins and gems for the platform's wallet. Routes that answer with
 * the balance pass a function to `after`, which runs it and then reads the balance from the same
 * player. The rate between the currencies comes from GemsToCoins() both when it is listed and when
 * it is charged, so clients see the rate that they pay.
 */
#include "backend/platform/player_route.h"
#include "backend/shop/offers.h"
#include "backend/wallet.h"
#include "platform/api/currency_conversion.h"

namespace backend {

namespace {

// AmountsIn() refuses currencies that aren't in this list, and WalletBalanceOf() shows each that
// is, even with a balance of 0.
constexpr std::string_view kWalletCurrencies[] = {"softCurrency", "hardCurrency"};

json::Value WalletBalanceOf(const Player& player) {
  json::Value currencies = json::Object();
  for (const std::string_view type : kWalletCurrencies)
    currencies.Set(type, json::Object({{"type", type},
                                       {"amount", Wallet::BalanceOf(player, type)},
                                       {"metadata", json::Object()}}));
  return json::Object({{"currencies", currencies}});
}

// The rate depends on the player's tour in the shop, so it is worked out anew for each request.
platform::CurrencyConversionRate GemsToCoins(const PlayerRequest& request, Player& player) {
  const double ratio = CoinsPerGem(request.services, ShopTour(request.services, player));
  return {"hardCurrency", "softCurrency", static_cast<float>(ratio)};
}

json::Value ConversionRatesFor(const PlayerRequest& request, Player& player) {
  const auto [from, to, ratio] = GemsToCoins(request, player);
  return json::Array({json::Object({{"from", from}, {"to", to}, {"ratio", ratio}})});
}

// Returns the amounts that a request names, by currency.
std::vector<std::pair<std::string, int64_t>> AmountsIn(const json::Value& body) {
  // All amounts are checked before the first is returned, so one unknown currency or negative
  // amount refuses the whole request. The pairs own their names, because `currencies` ends with
  // this function.
  std::vector<std::pair<std::string, int64_t>> amounts;
  const json::Value currencies = body.At("currencies");
  for (const auto& [type, amount] : currencies.Members()) {
    if (std::ranges::find(kWalletCurrencies, type) == std::end(kWalletCurrencies))
      throw HttpRefusal(400, "there is no currency " + type);
    if (amount.Int() < 0) throw HttpRefusal(400, "an amount is negative");
    amounts.emplace_back(type, amount.Int());
  }
  return amounts;
}

void ConvertFunds(const PlayerRequest& request, Player& player) {
  const json::Value body = BodyOf(request.http);
  const std::string from = body.At("sourceCurrencyType").Text(),
                    to = body.At("destinationCurrencyType").Text();
  // The request says how much it wants to receive, and PriceFor() finds what that costs. At 50
  // coins per gem, 500 coins cost 10 gems.
  const int64_t amount = body.At("destinationCurrencyAmount").Int();
  if (amount < 0) throw HttpRefusal(400, "an amount is negative");
  // The conversion chart of clients also allows coins to gems. The back end doesn't.
  const auto chart = platform::CurrencyConversionChart::OneWay({GemsToCoins(request, player)});
  Wallet wallet(player);
  // Paying comes first: if it throws, nothing has been added.
  wallet.Pay(from, platform::PriceFor(chart, from, to, amount));
  wallet.Add(to, amount);
}

}  // namespace

// The player's coins and gems for the platform's wallet.
void AddWalletService(httplib::Server& server, const SharedPlatform& platform) {
  server.Get("/v1/wallet/init", PlayerRoute(platform, [](const PlayerRequest& request) {
               Player& player = request.Asker();
               const json::Value config =
                   json::Object({{"currencyTypes", json::Object()},
                                 {"conversionRates", ConversionRatesFor(request, player)}});
               // The config is JSON written as a text inside the JSON answer, so clients have to
               // parse it separately. The balance is an ordinary object.
               return json::Object(
                   {{"walletConfigJson", json::Write(config)}, {"walletBalance", WalletBalanceOf(player)}});
             }));
  server.Get("/v1/wallet/conversions", PlayerRoute(platform, [](const PlayerRequest& request) {
               return json::Object({{"conversionRates", ConversionRatesFor(request, request.Asker())}});
             }));

  // Routes that change the balance answer with the new one.
  const auto after = [platform](std::function<void(const PlayerRequest&, Player&)> change) {
    return PlayerRoute(platform, [change = std::move(change)](const PlayerRequest& request) {
      Player& player = request.Asker();
      // Has to run before the balance is read. If it throws, there is no balance in the answer.
      change(request, player);
      return json::Object({{"walletBalance", WalletBalanceOf(player)}});
    });
  };
  // Reading is a change that does nothing, which gives it the same answer as the other routes.
  server.Get("/v1/wallet", after([](const PlayerRequest&, Player&) {}));
  server.Post("/v1/wallet/convert", after(&ConvertFunds));
  server.Post("/v1/wallet/deduct", after([](const PlayerRequest& request, Player& player) {
                for (const auto& [type, amount] : AmountsIn(BodyOf(request.http)))
                  Wallet(player).Pay(type, amount);
              }));
  server.Post("/v1/wallet/add", after([platform](const PlayerRequest& request, Player& player) {
                // Checked before the body is read, so without cheats even a malformed request gets
                // 403.
                if (!platform->controls.AllowsCheats()) throw HttpRefusal(403, "cheats are off");
                for (const auto& [type, amount] : AmountsIn(BodyOf(request.http)))
                  Wallet(player).Add(type, amount);
              }));
}

}  // namespace backend
