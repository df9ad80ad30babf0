#pragma once

#include "engine/core/date_time.h"
#include "engine/core/ordered_map.h"

namespace platform {

struct RemoteImageData {
  std::string ImageName, ImageUrl;
  std::string ImageKey;  // the picture's placeholder in the page, without its braces: {{key}}
};

struct PopupReward {
  std::string Id;
  int32_t Quantity = 0;
  std::string Category, ContentType;
};

struct OfferData {
  std::string Id, Sku;
  int32_t InitialSupply = 0;  // how many a player may buy; 0: no limit
  int32_t Supply = 0;         // how many of these are left

  // The members below come only from the platform's service, and aren't kept on the device.
  std::string Type;
  std::vector<PopupReward> Rewards;
  core::OrderedMap<std::string, int64_t> Currencies;  // the price, if the offer isn't sold for money
  std::string Source;
  core::OrderedMap<std::string, std::string> Metadata;
};

// One popup as the service describes it, and as it is kept on the device. Popups with the same id are equal.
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
  std::string HashHtml;     // changes with the page
  std::string StartDate, EndDate;
  std::string OfferId;                  // the id of the popup's offer at the offers' service
  int32_t CloseBlockTimeInSeconds = 0;  // how long players can't close it

  bool IsOffer() const { return !Category.empty() && Category != Announcements; }

  // Dates without a time zone are in the device's. Unreadable dates don't limit anything.
  bool IsActive(core::DateTime utcNow) const;

  bool operator==(const PopupData& other) const { return Id == other.Id; }
};

struct PopupsData {
  std::vector<PopupData> Popups;
};

}  // namespace platform
