#include "platform/pages/picture_loading.h"

#include "engine/core/files.h"
#include "engine/http/http_client.h"

namespace platform {

core::Task<std::string> LoadPictureFile(std::string location, std::filesystem::path folder) {
  std::optional<std::string> file;
  if (location.starts_with("http://") || location.starts_with("https://")) {
    http::Request request;
    request.url = location;
    http::Response response = co_await http::Send(std::move(request));
    if (response.IsSuccess()) file = std::move(response.body);
  } else if (!folder.empty() && core::IsPlainFileName(location)) {
    file = core::ReadFile(folder / location);
  }
  if (!file) throw core::InvalidOperation("Unable to load local resource: " + location);
  co_return std::move(*file);
}

core::Task<PictureFrames> DecodePicture(core::Workers& workers, std::string file, std::string name) {
  core::CompletionSource<PictureFrames> decoded;
  const core::Task<PictureFrames> frames = decoded.GetTask();
  workers.Run([file = std::move(file), name = std::move(name), decoded = std::move(decoded)] {
    try {
      decoded.Complete(render::DecodeFrames(std::as_bytes(std::span(file)), name));
    } catch (...) {
      decoded.Fail(std::current_exception());
    }
  });
  return frames;
}

}  // namespace platform
