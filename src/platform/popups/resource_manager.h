#pragma once

#include "engine/core/workers.h"
#include "platform/popups/offer_supplies.h"
#include "platform/popups/popup_resources.h"
#include "platform/popups/popup_service.h"
#include "platform/popups/resource_downloader.h"

namespace platform {

// Downloads popups, one after the other. Each has a folder of its own, which serves until its page changes.
class ResourceManager final : public IResourcesManager {
 public:
  ResourceManager(std::shared_ptr<PopupEvents> events, std::shared_ptr<PopupService> service,
                  const std::filesystem::path& folder, std::function<std::string()> getCurrentLanguage);

  // Whether to delete folders that nobody has needed for a month.
  bool ClearsCache = true;
  void CleanAllCache();  // deletes all folders if ClearsCache is set; requested popups are downloaded anew

  ResourceDownloaderBuilder DownloaderBuilder;  // creates a popup's downloader; empty: a ResourceDownloader

  // A popup is downloaded only once, unless its download has failed.
  void UpdatePopupsToDownload(const std::vector<std::string>& popupIds) override;
  void SetDownloadEnabled(bool enabled) override;
  void ResetCache() override;
  std::shared_ptr<PopupData> GetPopupDataById(const std::string& id) const override;
  const std::map<std::string, std::shared_ptr<PopupData>>& Popups() const { return _popups; }  // by id
  std::filesystem::path GetPopupHtmlPath(const std::string& id) const override;
  bool TransformPopup(const PopupData& popup, const std::map<std::string, std::string>& texts,
                      int32_t order) override;

 private:
  core::Task<> DownloadQueue();
  core::Task<std::shared_ptr<PopupData>> FetchPopup(std::string id);
  core::Task<PopupData> FetchPopupFromApi(std::string id);
  core::Task<> DownloadPopup(std::shared_ptr<const PopupData> popup);

  bool IsOutdated(const PopupData& popup) const;
  void ResetFolder(const PopupData& popup) const;
  void ClearCache() const;

  const std::shared_ptr<PopupEvents> _events;
  const std::shared_ptr<PopupService> _service;
  const std::filesystem::path _folder;
  const std::function<std::string()> _getCurrentLanguage;
  const OffersDataSynchronizer _supplies;

  std::deque<std::string> _queue;
  std::set<std::string> _requested;  // ids of popups, except those whose download failed
  std::map<std::string, std::shared_ptr<PopupData>> _popups;
  std::map<std::string, std::shared_ptr<ResourceDownloader>> _downloaders;  // by popup id; also write pages
  core::Workers _cleaners;
  uint32_t _cleanings = 0;
  bool _isDownloading = false, _isDownloadEnabled = true;
};

}  // namespace platform
