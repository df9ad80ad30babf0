#pragma once

#include "engine/core/task.h"
#include "platform/popups/popup_data.h"
#include "platform/popups/popup_events.h"

namespace platform {

// Brings one popup's pictures and page into its folder. A game may derive a class that gets them from
// elsewhere.
class ResourceDownloader : public core::Object {
 public:
  static constexpr const char* PageFile = "index.html";
  static std::string FileNameOf(const RemoteImageData& image);

  ResourceDownloader(std::shared_ptr<const PopupData> popup, std::filesystem::path folder,
                     std::shared_ptr<PopupEvents> events)
      : _popup(std::move(popup)), _folder(std::move(folder)), _events(std::move(events)) {}

  virtual core::Task<> SaveAllExternalImage();  // downloads missing pictures; throws if one fails

  // Writes the page with pictures and texts in place of its placeholders, as
  // IResourcesManager::TransformPopup describes. Returns false if the page can't be written.
  virtual bool SaveHtmlData(const std::map<std::string, std::string>& texts, int32_t order);

 protected:
  virtual core::Task<> DownloadImage(RemoteImageData image, std::filesystem::path file);

  const std::shared_ptr<const PopupData> _popup;
  const std::filesystem::path _folder;
  const std::shared_ptr<PopupEvents> _events;
};

using ResourceDownloaderBuilder = std::function<std::shared_ptr<ResourceDownloader>(
    std::shared_ptr<const PopupData> popup, std::filesystem::path folder,
    std::shared_ptr<PopupEvents> events)>;

}  // namespace platform
