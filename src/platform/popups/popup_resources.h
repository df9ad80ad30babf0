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
  virtual void SetDownloadEnabled(bool enabled) = 0;  // what is on its way still comes
  virtual void ResetCache() = 0;                      // knows no popup any more; their files stay
  virtual std::shared_ptr<PopupData> GetPopupDataById(
      const std::string& id) const = 0;  // null: not downloaded
  virtual std::filesystem::path GetPopupHtmlPath(const std::string& id) const = 0;

  // Writes a popup's page anew: with its pictures, and with other texts in place of what stands for them, such as
  // "{{offer-price-1}}". Of several pictures with one key it takes the one at `order`, or the first. False: the
  // popup isn't here, or the page can't be written.
  virtual bool TransformPopup(const PopupData& popup, const std::map<std::string, std::string>& texts,
                              int32_t order) = 0;
};

}  // namespace platform
