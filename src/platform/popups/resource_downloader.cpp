#include "platform/popups/resource_downloader.h"

#include "engine/core/files.h"
#include "engine/core/text.h"
#include "foundation/network/secure_networking.h"
#include "platform/popups/live_ops_log.h"

namespace platform {

static std::string MarkOf(const RemoteImageData& image) {
  return "{{" + (image.ImageKey.empty() ? "background-image" : image.ImageKey) + "}}";
}

std::string ResourceDownloader::FileNameOf(const RemoteImageData& image) {
  return core::Replace(image.ImageName, "resources/", "");
}

core::Task<> ResourceDownloader::SaveAllExternalImage() {
  for (const RemoteImageData& image : _popup->Images) {
    const std::filesystem::path file = _folder / FileNameOf(image);
    if (!std::filesystem::exists(file)) co_await DownloadImage(image, file);
  }
}

core::Task<> ResourceDownloader::DownloadImage(RemoteImageData image, std::filesystem::path file) {
  const http::Request request{.url = image.ImageUrl, .patience = 30};
  const http::Response response = co_await foundation::SecureNetworking::Transport(request);
  std::string error = response.HasAnswer() ? std::to_string(response.status) : response.error;
  if (response.IsSuccess()) try {
      core::ReplaceFile(file, response.body);
      co_return;
    } catch (const core::Error& failure) {
      error = failure.what();
    }
  _events->SendEvent("image-download-failed", {{"image_url", image.ImageUrl},
                                               {"image_key", image.ImageKey},
                                               {"popup_id", _popup->Id},
                                               {"reason", error}});
  throw core::InvalidOperation("Error while downloading resources of popup " + _popup->Id + ": " + error);
}

bool ResourceDownloader::SaveHtmlData(const std::map<std::string, std::string>& texts, int32_t order) {
  std::map<std::string, std::vector<std::string>> pictures;
  for (const RemoteImageData& image : _popup->Images) pictures[MarkOf(image)].push_back(FileNameOf(image));
  std::string page = _popup->Html;
  for (const auto& [mark, names] : pictures)
    page = core::Replace(page, mark, names[size_t(order) < names.size() ? size_t(order) : 0]);
  for (const auto& [mark, text] : texts) page = core::Replace(page, mark, text);
  try {
    core::ReplaceFile(_folder / PageFile, page + "\n");
    return true;
  } catch (const core::Error& error) {
    LiveOpsLog::Error("The page of the popup {popup} can't be kept: {reason}", {_popup->Id, error.what()});
    _events->SendEvent("html-save-failed", {{"message", error.what()}, {"popup_id", _popup->Id}});
    return false;
  }
}

}  // namespace platform
