#include "backend/platform/popup_files.h"

#include "backend/shop/offers.h"
#include "backend/shop/store.h"
#include "backend/times.h"
#include "engine/core/date_time.h"
#include "engine/core/files.h"
#include "engine/core/json_limit.h"

namespace backend {

// Throws for unknown members, which clients would ignore.
static void CheckMembers(const json::Value& value, std::span<const std::string_view> known,
                         const std::string& place) {
  for (const json::Member& member : value.Members())
    if (!std::ranges::count(known, member.key))
      throw core::Format(place + "/" + member.key + ": there is no such member");
}

const char* PictureTypeOf(const std::filesystem::path& file) {
  const std::string extension = file.extension();
  if (extension == ".png") return "image/png";
  if (extension == ".jpg" || extension == ".jpeg") return "image/jpeg";
  return extension == ".gif" ? "image/gif" : nullptr;
}

static void Check(const json::Value& popup, const std::string& place) {
  constexpr std::string_view members[] = {"category", "startDate", "endDate",  "offerId",
                                          "offers",   "tags",      "metadata", "closeBlockTimeInSeconds"},
                             offerMembers[] = {"id", "sku", "initialSupply", "supply"},
                             categories[] = {"CATEGORY_ANNOUNCEMENTS", "CATEGORY_PERSONAL_OFFER",
                                             "CATEGORY_DECOY_OFFER"};
  CheckMembers(popup, members, place);
  if (popup["offers"].IsArray())
    for (const json::Value& offer : popup["offers"].Items())
      CheckMembers(offer, offerMembers, place + "/offers");
  if (const std::string category = json::ToText(popup["category"]);
      !category.empty() && !std::ranges::count(categories, category))
    throw core::Format(place + "/category: there is no " + category);
  for (const char* key : {"startDate", "endDate"})
    if (const std::string date = json::ToText(popup[key]); !date.empty() && !core::DateTime::Parse(date))
      throw core::Format(place + "/" + key + ": " + date + " is no date");
}

// A time such as "<+2d>" counts from each request, so it would never come.
static void CheckDates(const json::Value& popup, const std::string& place) {
  for (const char* key : {"startDate", "endDate"})
    if (const std::string date = json::ToText(popup[key]); date.starts_with("<+"))
      throw core::Format(place + "/" + key + ": " + date + " never comes, write a date");
}

static void CheckOffer(const json::Value& offer, const json::Value& store, const std::string& place) {
  const std::string id = json::ToText(offer["id"]);
  const json::Value* const pack = FindPackEntry(store, id);
  if (!pack) throw core::Format(place + ": there is no pack " + id);
  if (!PopupFiles::IsSold(offer, store))
    throw core::Format(place + ": the pack " + id + " is sold as " +
                       json::ToText((*pack)["packInfo"]["buyInfo"]["productSku"]) + ", not as " +
                       json::ToText(offer["sku"]));
}

// Numbers in a pack's reward are currencies, everything else is items of some kind.
static json::Value RewardsOf(const json::Value& pack) {
  json::Value rewards = json::Array();
  const auto add = [&](const json::Value& id, const json::Value& quantity, const char* category,
                       const std::string& type) {
    rewards.Add(
        json::Object({{"id", id}, {"quantity", quantity}, {"category", category}, {"contentType", type}}));
  };
  for (const auto& [kind, value] : pack.At("packInfo").At("reward").Members()) {
    if (value.IsNumber()) add(kind, value, "currency", kind);
    if (value.IsObject())
      for (const auto& [id, quantity] : value.Members()) add(id, quantity, "item", kind);
    if (value.IsArray())
      for (const json::Value& id : value.Items()) add(id, 1, "item", kind);
  }
  return rewards;
}

PopupFiles::PopupFiles(const std::filesystem::path& folder, json::Value store, const Clock& clock,
                       const std::function<void(const core::Error&)>& onMistake)
    : _store(std::move(store)), _clock(clock) {
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(folder, missing)) {
    const std::filesystem::path file = entry.path() / "popup.json";
    const auto text = core::ReadFile(file);
    if (!text) continue;
    const std::string id = entry.path().filename();
    try {
      const json::Value popup = json::ParseUnlimited(*text, file.string());
      CheckDates(popup, "popups/" + id);
      Check(WithTimes(popup, clock), "popups/" + id);
      // The store is empty if the platform runs without the game.
      if (popup["offers"].IsArray() && _store.Size() > 0)
        for (const json::Value& offer : popup["offers"].Items())
          CheckOffer(offer, _store, "popups/" + id + "/offers");
      _written[id] = popup;
    } catch (const core::Error& error) {
      onMistake(error);
      _leftOut.insert(id);
    }
  }
}

json::Value PopupFiles::Find(const std::string& id) const {
  const auto written = _written.find(id);
  if (written == _written.end()) return {};
  json::Value popup = WithTimes(written->second, _clock), offers = json::Array();
  if (popup["offers"].IsArray())
    for (json::Value offer : popup["offers"].Items()) {
      offer.Set("type", "pack");
      offer.Set("price", json::Object({{"sku", offer["sku"]}}));
      const json::Value* const pack = FindPackEntry(_store, json::ToText(offer["id"]));
      offer.Set("rewards", pack ? RewardsOf(*pack) : json::Array());
      offers.Add(offer);
    }
  // Games read a time without a zone as the player's local time, but pages and operators mean UTC.
  for (const char* key : {"startDate", "endDate"})
    if (const auto date = core::DateTime::Parse(json::ToText(popup[key])))
      popup.Set(key, Clock::ToText(date->UnixSeconds()));
  popup.Set("id", id);
  popup.Set("offers", offers);
  if (const json::Value metadata = popup["metadata"]; metadata.IsObject())
    popup.Set("metadata", json::Write(metadata));
  return popup;
}

std::vector<json::Value> PopupFiles::All() const {
  std::vector<json::Value> popups;
  for (const auto& [id, written] : _written) popups.push_back(Find(id));
  return popups;
}

bool PopupFiles::IsSold(const json::Value& offer, const json::Value& store) {
  const json::Value* const pack = FindPackEntry(store, json::ToText(offer["id"]));
  return pack && offer["sku"].IsText() && (*pack)["packInfo"]["buyInfo"]["productSku"] == offer["sku"];
}

json::Value PopupFiles::OffersFor(Player& player, const json::Value& popup, const json::Value& store) {
  json::Value own = json::Array();
  for (json::Value offer : popup["offers"].Items()) {
    const json::Value initial = offer["initialSupply"], supply = offer["supply"];
    if (initial.IsNumber() && supply.IsNumber() && initial.Int() > 0) {
      const int64_t left = initial.Int() - TimesBought(player, json::ToText(offer["id"]));
      offer.Set("supply", std::clamp<int64_t>(left, 0, std::max<int64_t>(supply.Int(), 0)));
    }
    if (const json::Value* const pack = FindPackEntry(store, json::ToText(offer["id"])))
      offer.Set("rewards", RewardsOf(*pack));
    own.Add(offer);
  }
  return own;
}

}  // namespace backend
