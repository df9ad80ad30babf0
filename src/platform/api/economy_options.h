#pragma once

namespace platform {

struct Error;
class Store;
class Wallet;
class WalletError;

struct WalletOptions {
  // The wallet, or why it knows no balance: whenever that is decided for a player.
  std::function<void(Wallet* wallet, const WalletError* error)> Initialized;
  // The currency that pays in the store for others that the player lacks, if he agrees. Empty: none does.
  std::string ConversionSource;
};

namespace store {
class ICharger;
class IContentGiver;
class IConversionConfirmationHook;
class ICurrencyConverter;
}  // namespace store

// How purchases reach the player at once. Whatever is empty does nothing; the wallet, if there is one, charges and
// converts.
struct StoreOptions {
  std::shared_ptr<store::IContentGiver> ContentGiver;
  std::shared_ptr<store::ICharger> Charger;
  std::shared_ptr<store::ICurrencyConverter> CurrencyConverter;
  std::shared_ptr<store::IConversionConfirmationHook> ConversionConfirmationHook;
  // The store, or why there is nothing to buy: whenever that is decided for a player.
  std::function<void(Store* store, const Error* error)> StoreInitialized;
};

}  // namespace platform
