#pragma once

namespace platform {

struct Error;
class Store;
class Wallet;
class WalletError;

struct WalletOptions {
  // Called for each player once the wallet knows their balance, or with `error` if that fails.
  std::function<void(Wallet* wallet, const WalletError* error)> Initialized;
  // If the player can't afford something in the store, this currency is converted into the missing ones,
  // after the player has agreed. Empty: no conversion.
  std::string ConversionSource;
};

namespace store {
class ICharger;
class IContentGiver;
class IConversionConfirmationHook;
class ICurrencyConverter;
}  // namespace store

// Lets purchases take effect on this device at once. Null members do nothing, except that a wallet stands in
// for a missing charger and converter.
struct StoreOptions {
  std::shared_ptr<store::IContentGiver> ContentGiver;
  std::shared_ptr<store::ICharger> Charger;
  std::shared_ptr<store::ICurrencyConverter> CurrencyConverter;
  std::shared_ptr<store::IConversionConfirmationHook> ConversionConfirmationHook;
  // Called for each player once the store knows what is for sale, or with `error` if that fails.
  std::function<void(Store* store, const Error* error)> StoreInitialized;
};

}  // namespace platform
