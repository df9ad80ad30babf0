#pragma once

#include "engine/core/event.h"
#include "engine/core/object.h"
#include "platform/popups/popup_data.h"

namespace platform {

struct OnResourceDownloadedEventArgs {
  std::shared_ptr<PopupData> Data;
  int32_t DownloadQueueCount = 0;  // popups that still wait for their download
};
struct OnResourceErrorDownloadEventArgs {
  std::string Id, ErrorMessage;
  int32_t DownloadQueueCount = 0;
};

// The popups on this device.
class IResourcesManager : public core::Object {
 public:
  core::Event<const OnResourceDownloadedEventArgs&> OnResourceDownloaded;
  core::Event<const OnResourceErrorDownloadEventArgs&> OnResourceErrorDownload;

  virtual void UpdatePopupsToDownload(const std::vector<std::string>& popupIds) = 0;
  virtual void SetDownloadEnabled(bool enabled) = 0;  // a running download still completes
  virtual void ResetCache() = 0;                      // forgets all popups; their files stay
  // Returns null if the popup isn't downloaded.
  virtual std::shared_ptr<PopupData> GetPopupDataById(const std::string& id) const = 0;
  virtual std::filesystem::path GetPopupHtmlPath(const std::string& id) const = 0;

  // Writes a popup's page anew, with its pictures, and with `texts` in place of placeholders such as
  // "{{offer-price-1}}". If several pictures have the same key, it takes the one at `order`, or the first.
  // Returns false if the popup isn't here, or the page can't be written.
  virtual bool TransformPopup(const PopupData& popup, const std::map<std::string, std::string>& texts,
                              int32_t order) = 0;
};

}  // namespace platform
