#pragma once

#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"
#include "platform/wallet/wallet_records.h"

namespace platform {

// The wallet's web service, asked in the current player's name. Errors are ServiceExceptions with the code
// "NetworkResponseError".
class WalletApi final : public core::Object {
 public:
  using Rates = std::vector<CurrencyConversionRate>;
  struct WalletInitializationData {
    platform::WalletBalance WalletBalance;
    Rates ConversionRates;
  };

  WalletApi(std::shared_ptr<IPlatformNetworking> networking,
            std::shared_ptr<const Identification> identification)
      : _networking(std::move(networking)), _identification(std::move(identification)) {}

  core::Task<Result<WalletInitializationData>> Initialize() const;
  core::Task<Result<WalletBalance>> GetWalletBalance() const;
  core::Task<Result<Rates>> GetConversionRates() const;

  // These return the new balance.
  core::Task<Result<WalletBalance>> DeductFunds(const TransactionParams& transaction) const;
  core::Task<Result<WalletBalance>> AddFunds(const TransactionParams& transaction) const;  // for cheats
  core::Task<Result<WalletBalance>> ConvertFunds(const std::string& source, const std::string& destination,
                                                 int64_t destinationAmount, const std::string& reason) const;

 private:
  core::Task<Result<WalletBalance>> Change(std::string path, json::Value body) const;

  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::shared_ptr<const Identification> _identification;
};

}  // namespace platform
