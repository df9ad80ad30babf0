#include "platform/popups/resource_manager.h"

#include "engine/core/files.h"
#include "engine/core/guard.h"
#include "engine/core/ref.h"
#include "engine/core/text.h"
#include "foundation/json/binary_records.h"
#include "foundation/network/secure_networking.h"
#include "platform/popups/live_ops_log.h"

namespace platform {

namespace {

constexpr std::string_view kLibrary = "Mav.LiveopsPopupTool";
constexpr foundation::BinaryClass kImageClass{"Mav.LiveopsPopupTool.Api.Response.ImageData", kLibrary},
    kOfferClass{"Mav.LiveopsPopupTool.Api.Response.OfferJsonData", kLibrary};
constexpr foundation::BinaryClass::Member kPopupMembers[] = {
    {"image", foundation::BinaryClass::Record, &kImageClass},
    {"images", foundation::BinaryClass::Array, &kImageClass},
    {"offers", foundation::BinaryClass::Array, &kOfferClass},
    {"backgroundImages", foundation::BinaryClass::Array, &kImageClass}};

using CachedPopup = foundation::FileManager<PopupData>;
CachedPopup MetadataIn(const std::filesystem::path& folder, const std::string& popupId) {
  return CachedPopup(folder / (popupId + ".metadata"),
                     {"Mav.LiveopsPopupTool.Api.Response.PopupJsonData", kLibrary, kPopupMembers});
}

constexpr const char* kDoneFile = "done.bin";  // marks a complete popup; its time tells when it was last used

bool CanShow(std::string_view category) {
  return category.empty() || category == PopupData::Announcements || category == PopupData::PersonalOffer ||
         category == PopupData::DecoyOffer;
}

}  // namespace

ResourceManager::ResourceManager(std::shared_ptr<PopupEvents> events, std::shared_ptr<PopupService> service,
                                 const std::filesystem::path& folder,
                                 std::function<std::string()> getCurrentLanguage)
    : _events(std::move(events)),
      _service(std::move(service)),
      _folder(folder / "_popuptool"),
      _getCurrentLanguage(std::move(getCurrentLanguage)),
      _supplies(folder) {}

void ResourceManager::UpdatePopupsToDownload(const std::vector<std::string>& popupIds) {
  for (const std::string& id : popupIds)
    if (!id.empty() && _requested.insert(id).second) _queue.push_back(id);
  if (!_isDownloading) DownloadQueue().Forget();
}

void ResourceManager::SetDownloadEnabled(bool enabled) {
  _isDownloadEnabled = enabled;
  enabled ? _service->Resume() : _service->Pause();
  if (!_isDownloading) DownloadQueue().Forget();
}

void ResourceManager::ResetCache() {
  ++_cleanings;
  _queue.clear();
  _requested.clear();
  _popups.clear();
}

core::Task<> ResourceManager::DownloadQueue() {
  const core::Ref<ResourceManager> self = this;
  _isDownloading = true;
  while (_isDownloadEnabled && !_queue.empty()) {
    const std::string id = std::move(_queue.front());
    _queue.pop_front();
    std::shared_ptr<PopupData> popup;
    std::string error;
    const uint32_t cleanings = _cleanings;
    try {
      popup = co_await FetchPopup(id);
    } catch (const std::exception& failure) {
      error = failure.what();
    }
    if (cleanings != _cleanings) {  // the cache was reset meanwhile: downloads it again
      if (_requested.insert(id).second) _queue.push_front(id);
      continue;
    }
    const auto waiting = int32_t(_queue.size());
    if (popup) {
      _popups[id] = popup;
      if (waiting == 0) ClearCache();
      core::Guarded("a popup's arrival", [&] { OnResourceDownloaded({popup, waiting}); });
    } else {
      LiveOpsLog::Error("The popup {popup} can't be downloaded: {reason}", {id, error});
      _events->SendEvent("download-requested-failed", {{"popup_id", id}, {"reason", error}});
      _requested.erase(id);
      core::Guarded("a popup's failure", [&] { OnResourceErrorDownload({id, error, waiting}); });
    }
    if (!self) co_return;  // a listener has destroyed this object
  }
  _isDownloading = false;
}

core::Task<std::shared_ptr<PopupData>> ResourceManager::FetchPopup(std::string id) {
  PopupData answer = co_await FetchPopupFromApi(id);
  const auto popup = std::make_shared<PopupData>(std::move(answer));
  if (!CanShow(popup->Category)) {
    _events->SendEvent("unknown-popup-type-failed", {{"popup_id", id}, {"popup_category", popup->Category}});
    throw core::InvalidOperation("nobody can show a popup of the category " + popup->Category);
  }
  for (const RemoteImageData& image : popup->Images)
    if (!core::IsPlainFileName(ResourceDownloader::FileNameOf(image)))
      throw core::Argument("\"" + image.ImageName + "\" is no name for a picture");
  co_await DownloadPopup(popup);
  for (const OfferData& offer : popup->Offers) _supplies.UpdateFrom(offer);
  co_return popup;
}

core::Task<PopupData> ResourceManager::FetchPopupFromApi(std::string id) {
  if (!core::IsPlainFileName(id)) throw core::Argument("\"" + id + "\" is no name for a popup");
  _events->SendEvent("popup-download-request", {{"list_popup_id", id}});
  const std::string language = _events->UpdateLanguage(_getCurrentLanguage);
  const std::vector<std::string> ids{id};
  try {
    PopupsData answer = co_await _service->GetPopupsById(ids, language);
    const auto popup = std::ranges::find(answer.Popups, id, &PopupData::Id);
    if (popup == answer.Popups.end()) throw core::InvalidOperation("Popups json data is empty");
    co_return std::move(*popup);
  } catch (const ApiError& error) {
    _events->SendEvent("popup-download-request-failed", {{"status_code", std::to_string(error.StatusCode)},
                                                         {"error", error.what()},
                                                         {"exception", error.Exception}});
    throw;
  }
}

bool ResourceManager::IsOutdated(const PopupData& popup) const {
  const std::filesystem::path folder = _folder / popup.Id;
  const auto cached =
      std::filesystem::exists(folder / kDoneFile) ? MetadataIn(folder, popup.Id).LoadFile() : std::nullopt;
  return !cached || popup.HashHtml.empty() || cached->HashHtml != popup.HashHtml ||
         !std::ranges::all_of(popup.Offers, [this](const OfferData& offer) {
           return _supplies.LoadSharedOfferDataResource(offer.Id).has_value();
         });
}

void ResourceManager::ResetFolder(const PopupData& popup) const {
  const std::filesystem::path folder = _folder / popup.Id;
  std::error_code error;
  std::filesystem::remove_all(folder, error);
  if (!error) std::filesystem::create_directories(folder, error);
  if (error) {
    _events->SendEvent("create-root-directory-failed");
    throw core::InvalidOperation("there is no room for it: " + error.message());
  }
  MetadataIn(folder, popup.Id).SaveFile(popup);
}

// Downloads only what is missing. The page is written each time, with today's dates.
core::Task<> ResourceManager::DownloadPopup(std::shared_ptr<const PopupData> popup) {
  if (IsOutdated(*popup)) ResetFolder(*popup);
  const std::filesystem::path folder = _folder / popup->Id;
  const auto downloader = DownloaderBuilder ? DownloaderBuilder(popup, folder, _events)
                                            : core::Make<ResourceDownloader>(popup, folder, _events);
  co_await downloader->SaveAllExternalImage();
  if (!downloader->SaveHtmlData({}, 0))
    throw core::InvalidOperation("Error while saving html file of popupId: " + popup->Id);
  core::ReplaceFile(folder / kDoneFile, std::string(1, '\0'));
  _downloaders[popup->Id] = downloader;
}

bool ResourceManager::TransformPopup(const PopupData& popup, const std::map<std::string, std::string>& texts,
                                     int32_t order) {
  return _popups.contains(popup.Id) && _downloaders.at(popup.Id)->SaveHtmlData(texts, order);
}

std::shared_ptr<PopupData> ResourceManager::GetPopupDataById(const std::string& id) const {
  const auto found = _popups.find(id);
  return found == _popups.end() ? nullptr : found->second;
}

std::filesystem::path ResourceManager::GetPopupHtmlPath(const std::string& id) const {
  return _folder / id / ResourceDownloader::PageFile;
}

void ResourceManager::CleanAllCache() {
  if (!ClearsCache) return LiveOpsLog::Warning("Popups are to stay on this device");
  std::error_code error;
  const std::filesystem::path old = _folder.string() + ".old";
  std::filesystem::remove_all(old, error);
  std::filesystem::rename(_folder, old, error);
  if (error && std::filesystem::exists(_folder))
    return LiveOpsLog::Warning("The popups can't be deleted: {reason}", {error.message()});
  _cleaners.Run([old] {
    std::error_code ignored;
    std::filesystem::remove_all(old, ignored);
  });
  ++_cleanings;
  _popups.clear();
  _requested = {_queue.begin(), _queue.end()};
}

// Deletes popups that nobody has needed for a month. More recent ones stay, as they may be requested later in
// this run.
void ResourceManager::ClearCache() const {
  if (!ClearsCache) return;
  const auto longAgo = std::filesystem::file_time_type::clock::now() - std::chrono::days(30);
  std::error_code error, neverDone;
  for (const auto& entry : std::filesystem::directory_iterator(_folder, error))
    if (entry.is_directory() && !_popups.contains(entry.path().filename().string()) &&
        std::filesystem::last_write_time(entry.path() / kDoneFile, neverDone) < longAgo)
      std::filesystem::remove_all(entry.path(), error);
  if (error) LiveOpsLog::Warning("Old popups can't be deleted: {reason}", {error.message()});
}

}  // namespace platform
