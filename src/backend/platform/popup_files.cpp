#include "backend/platform/popup_files.h"

#include "backend/shop/store.h"
#include "backend/times.h"
#include "engine/core/date_time.h"
#include "engine/core/files.h"
#include "engine/core/log.h"

namespace backend {

// Clients would pass over what they don't know.
static void Check(const json::Value& popup, const std::string& place) {
  constexpr std::string_view categories[] = {"CATEGORY_ANNOUNCEMENTS", "CATEGORY_PERSONAL_OFFER",
                                             "CATEGORY_DECOY_OFFER", "CATEGORY_ROLLING_OFFER"};
  if (const std::string category = json::ToText(popup["category"]);
      !category.empty() && !std::ranges::count(categories, category))
    throw core::Format(place + "/category: there is no " + category);
  for (const char* key : {"startDate", "endDate"})
    if (const std::string date = json::ToText(popup[key]); !date.empty() && !core::DateTime::Parse(date))
      throw core::Format(place + "/" + key + ": " + date + " is no date");
}

json::Value PopupFiles::Read(const std::string& id) const {
  const std::filesystem::path file = Folder / id / "popup.json";
  const auto text = core::IsPlainFileName(id) ? core::ReadFile(file) : std::nullopt;
  if (!text) return {};
  json::Value popup = WithTimes(json::Parse(*text, file.string()), _clock);
  Check(popup, "popups/" + id);
  json::Value offers = json::Array();
  const json::Value written = popup["offers"];
  if (written.IsArray())
    for (json::Value offer : written.Items()) {
      offer.Set("type", "pack");
      offer.Set("price", json::Object({{"sku", offer["sku"]}}));
      offers.Add(offer);
    }
  popup.Set("id", id);
  popup.Set("offers", offers);
  if (const json::Value metadata = popup["metadata"]; metadata.IsObject())
    popup.Set("metadata", json::Write(metadata));
  return popup;
}

std::vector<json::Value> PopupFiles::ReadAll() const {
  std::vector<json::Value> popups;
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(Folder, missing)) try {
      if (json::Value popup = Read(entry.path().filename()); !popup.IsNull()) popups.push_back(popup);
    } catch (const core::Error& error) {  // the others go on
      logging::Error(error, "The popup in {folder} is left out", {entry.path().string()});
    }
  std::ranges::sort(popups, {}, [](const json::Value& popup) { return popup["id"].Text(); });
  return popups;
}

json::Value PopupFiles::OffersFor(Player& player, const json::Value& popup) {
  json::Value own = json::Array();
  for (json::Value offer : popup["offers"].Items()) {
    const json::Value initial = offer["initialSupply"], supply = offer["supply"];
    if (initial.IsNumber() && supply.IsNumber() && initial.Int() > 0) {
      const int64_t left = initial.Int() - TimesBought(player, json::ToText(offer["id"]));
      offer.Set("supply", std::clamp<int64_t>(left, 0, std::max<int64_t>(supply.Int(), 0)));
    }
    own.Add(offer);
  }
  return own;
}

}  // namespace backend
