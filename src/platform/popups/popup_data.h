#pragma once

#include "engine/core/date_time.h"
#include "engine/core/ordered_map.h"

namespace platform {

struct RemoteImageData {
  std::string ImageName, ImageUrl;
  std::string ImageKey;  // the page has {{ImageKey}} where it belongs
};

struct PopupReward {
  std::string Id;
  int32_t Quantity = 0;
  std::string Category, ContentType;
};

struct OfferData {
  std::string Id, Sku;
  int32_t InitialSupply = 0;  // how many a player may buy; 0: as many as he likes
  int32_t Supply = 0;         // of these are left

  // Only the platform's service says this. It isn't kept on the device.
  std::string Type;
  std::vector<PopupReward> Rewards;
  core::OrderedMap<std::string, int64_t> Currencies;  // its price, if it isn't sold for money
  std::string Source;
  core::OrderedMap<std::string, std::string> Metadata;
};

// One popup as the service describes it, and as it is kept on the device.
struct PopupData {
  static constexpr std::string_view Announcements = "CATEGORY_ANNOUNCEMENTS",
                                    PersonalOffer = "CATEGORY_PERSONAL_OFFER",
                                    DecoyOffer = "CATEGORY_DECOY_OFFER",
                                    RollingOffer = "CATEGORY_ROLLING_OFFER";

  std::string Id, Category, Html;
  std::optional<RemoteImageData> Image;
  std::vector<RemoteImageData> Images;
  std::vector<OfferData> Offers;
  std::vector<RemoteImageData> BackgroundImages;
  std::string PlayerState;  // of rolling offers: how many have been bought
  std::string Metadata;     // goes to the game with each purchase
  std::string HashHtml;     // another one means another page
  std::string StartDate, EndDate;
  std::string OfferId;                  // under which the offers' service has what it sells
  int32_t CloseBlockTimeInSeconds = 0;  // for so long players can't close it

  bool IsOffer() const { return !Category.empty() && Category != Announcements; }

  // Dates without a zone are the device's. Those that nobody can read are no bounds.
  bool IsActive(core::DateTime utcNow) const;
};

struct PopupsData {
  std::vector<PopupData> Popups;
};

}  // namespace platform
