#include "platform/popups/popup_data.h"

#include "engine/core/fields.h"

namespace platform {

bool PopupData::IsActive(core::DateTime utcNow) const {
  const auto read = [](const std::string& text, core::DateTime otherwise) {
    auto date = core::DateTime::Parse(text);
    if (!date) return otherwise;
    if (date->kind == core::DateTime::Kind::Unspecified) date->kind = core::DateTime::Kind::Local;
    return date->ToUtc();
  };
  return utcNow >= read(StartDate, core::DateTime::Min) && utcNow <= read(EndDate, core::DateTime::Max);
}

}  // namespace platform

FIELDS(platform::RemoteImageData, {"key", &R::ImageName}, {"url", &R::ImageUrl},
       {"templateKey", &R::ImageKey})
FIELDS(platform::OfferData, {"id", &R::Id}, {"sku", &R::Sku}, {"initialSupply", &R::InitialSupply},
       {"supply", &R::Supply})
FIELDS(platform::PopupData, {"id", &R::Id}, {"category", &R::Category}, {"html", &R::Html},
       {"image", &R::Image}, {"images", &R::Images}, {"offers", &R::Offers},
       {"backgroundImages", &R::BackgroundImages}, {"playerState", &R::PlayerState},
       {"metadata", &R::Metadata}, {"hashHtml", &R::HashHtml}, {"startDate", &R::StartDate},
       {"endDate", &R::EndDate}, {"offerId", &R::OfferId},
       {"closeBlockTimeInSeconds", &R::CloseBlockTimeInSeconds})
FIELDS(platform::PopupsData, {"popups", &R::Popups})
