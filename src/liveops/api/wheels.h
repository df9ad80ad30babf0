#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "liveops/api/liveops_sdk.h"
#include "metagame/model/events/wheel_prize.h"

namespace liveops {

ENUM(WheelCategory, int32_t, Free, Premium, Unspecified)
ENUM(WedgeType, int32_t, Regular, Special, Unspecified)  // special: the jackpot
ENUM(CurrencyType, int32_t, Soft, Hard, Cash, Unspecified)
ENUM(WheelSpinErrorType, int32_t, InvalidWheelId, Other, NoTicketAvailable, InvalidTicket, NoVisibleWheel)
ENUM(WheelPurchaseErrorType, int32_t, IAPUndefinedError, IAPCancel, IAPFail, IAPPending, ConfirmPurchaseError,
     UndefinedError, NoVisibleWheel)

using RewardMetadata = metagame::WheelPrize;

struct WedgeMetadata {
  WedgeType Type = WedgeType::Unspecified;
  int32_t Weight = 0;  // chance, relative to the other wedges
  RewardMetadata Reward;
};

// What a premium spin costs.
struct MonetizationMetadata {
  CurrencyType Type = CurrencyType::Unspecified;
  std::string Sku;
  double Price = 0, Multiplier = 0;
};

// What a group's wheels have in common.
struct WheelGroup {
  std::string Id, Description, GameId, Name, SegmentId;
  bool IsPassive = false;                             // shown when the game wants it
  std::vector<std::string> TriggerEvents;             // show groups that aren't passive
  std::optional<core::DateTime> FreeTicketResetTime;  // when there is another free spin
  std::string Metadata;  // JSON: text keys of the wheels' descriptions, as "free" and "premium"
};

struct WheelMetadata {
  std::string Id;
  WheelCategory Type = WheelCategory::Unspecified;
  std::vector<WedgeMetadata> Wedges;
  std::vector<std::string> Tickets;  // one for each spin
  std::optional<MonetizationMetadata> Monetization;
  std::shared_ptr<const WheelGroup> Group;  // set by GroupedWheelMetadata

  bool IsFree() const { return Type == WheelCategory::Free; }
  bool IsPremium() const { return Type == WheelCategory::Premium; }
  bool HasTicketAvailable() const { return !Tickets.empty(); }
};

// A free wheel and a better one that costs money. Either may be missing.
struct GroupedWheelMetadata {
  GroupedWheelMetadata(WheelGroup group, std::vector<WheelMetadata> wheels);

  std::shared_ptr<const WheelGroup> Group;
  std::shared_ptr<WheelMetadata> FreeWheel, PremiumWheel;
};

// Reads a group from the wheels' service, or from the back end's answer to a spin: their keys differ in
// little but letter case. Unknown types become Unspecified. Throws for any other mistake.
std::shared_ptr<GroupedWheelMetadata> ReadGroupedWheel(const json::Value& group);
WedgeMetadata ReadWedge(const json::Value& wedge);

// What a spin has brought.
struct WheelSpinData {
  std::shared_ptr<GroupedWheelMetadata> GroupedWheel;  // the group after the spin; may be null
  int32_t DrawnIndex = 0;                              // the wedge on which the wheel stops
  WedgeMetadata RewardedWedge;
  metagame::ClaimedReward Claimed;  // what the player has got
};

class WheelSpinError final : public core::Error {
 public:
  WheelSpinError(WheelSpinErrorType type, const std::string& message) : Error(message), Type(type) {}
  const WheelSpinErrorType Type;
};

class WheelPurchaseError final : public core::Error {
 public:
  WheelPurchaseError(WheelPurchaseErrorType type, const std::string& message) : Error(message), Type(type) {}
  const WheelPurchaseErrorType Type;
};

class GetWheelsFailedException final : public core::Error {
 public:
  using Error::Error;
};

// What the wheels need from the game: its screens, its back end and its shop.
class ILiveopsWheelController {
 public:
  virtual ~ILiveopsWheelController() = default;

  // Ends when the player is done with this wheel. True: the next one follows, because the player has spun
  // this one or has no free spin. False: the player has left.
  virtual core::Task<bool> ShowWheel(std::shared_ptr<const WheelMetadata> wheel) = 0;

  // Fails with a WheelSpinError.
  virtual core::Task<WheelSpinData> RequestMetagameToSpin(std::string groupedWheelId, std::string wheelId,
                                                          std::string wheelTicket, std::string traceId) = 0;

  // Pays for a ticket, which the back end adds to the wheel. Fails with a WheelPurchaseError.
  virtual core::Task<> BuyPremiumTicket(std::string sku, std::string wheelId, std::string wheelTicket,
                                        std::string traceId, core::CancelToken token) = 0;
};

// The prize wheels.
class IWheelModule : public ILiveopsModule {
 public:
  using Wheels = std::vector<std::shared_ptr<GroupedWheelMetadata>>;

  std::string ModuleName() const override { return "Wheel"; }
  virtual bool HasController() const { return true; }  // without one, the module can't start
  virtual const Wheels& PassiveWheels() const = 0;
  core::Event<const Wheels&> OnPassiveWheelsUpdated;  // the service has sent them again

  // Updates the player's wheels. If it fails with a GetWheelsFailedException, they stay as they were.
  virtual core::Task<> GetWheels(core::CancelToken token) = 0;

  // Shows the free wheel, then the premium one. Ends when the player is done with both or has left.
  virtual core::Task<> ShowPassiveWheel(std::string groupedWheelId) = 0;

  // Both are for the wheel on display, and fail like the controller's methods.
  virtual core::Task<WheelSpinData> Spin(std::string wheelId) = 0;
  virtual core::Task<> PurchasePremiumTicket(std::string wheelId, core::CancelToken token) = 0;
};

// Has no wheels.
class NullWheelModule : public IWheelModule {
 public:
  core::Task<bool> Initialize(const LiveopsOptions&, core::CancelToken) override {
    return core::Task<bool>::Completed(true);
  }
  const Wheels& PassiveWheels() const override { return _none; }
  core::Task<> GetWheels(core::CancelToken) override { return core::Task<>::Completed(); }
  core::Task<> ShowPassiveWheel(std::string) override { return core::Task<>::Completed(); }
  core::Task<WheelSpinData> Spin(std::string) override {
    throw WheelSpinError(WheelSpinErrorType::NoVisibleWheel, "wheel_not_visible");
    co_return {};
  }
  core::Task<> PurchasePremiumTicket(std::string, core::CancelToken) override {
    throw WheelPurchaseError(WheelPurchaseErrorType::NoVisibleWheel, "wheel-not-visible");
    co_return;
  }

 private:
  const Wheels _none;
};

}  // namespace liveops
