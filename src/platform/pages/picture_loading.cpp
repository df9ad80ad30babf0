#include "platform/pages/picture_loading.h"

#include "engine/core/files.h"
#include "engine/core/worker_task.h"
#include "engine/http/http_client.h"
#include "engine/http/web_address.h"
#include "engine/render/premultiply.h"
#include "foundation/network/link.h"

namespace platform {

// Runs on a worker thread, because decoding takes a while.
static PictureFrames ReadPicture(const std::string& file, const std::string& name) {
  PictureFrames frames = render::DecodeFrames(std::as_bytes(std::span(file)), name);
  for (const render::AnimationFrame& frame : frames) {
    frame.picture->filter = render::Filter::Smooth;
    render::Premultiply(*frame.picture);
  }
  return frames;
}

std::string NameOfWebPicture(const std::string& location) {
  const auto link = http::IsWebAddress(location) ? foundation::Link::Parse(location) : std::nullopt;
  if (!link || link->path.size() < 2) return "";
  std::string name = http::PercentDecoded(link->path).substr(1);
  std::ranges::replace_if(
      name, [](char c) { return c == '/' || c == '\\'; }, '-');
  return core::IsPlainFileName(name) ? name : "";
}

core::Task<std::string> LoadPictureFile(std::string location, std::filesystem::path folder) {
  std::optional<std::string> file;
  if (http::IsWebAddress(location)) {
    http::Request request{.url = location, .patience = 30};
    http::Response response = co_await http::Send(std::move(request));
    if (response.IsSuccess()) file = std::move(response.body);
  } else if (!folder.empty() && core::IsPlainFileName(location)) {
    file = core::ReadFile(folder / location);
  }
  if (!file) throw core::InvalidOperation("Unable to load local resource: " + location);
  co_return std::move(*file);
}

core::Task<PictureFrames> DecodePicture(core::Workers& workers, std::string file, std::string name) {
  return core::RunOn(workers,
                     [file = std::move(file), name = std::move(name)] { return ReadPicture(file, name); });
}

}  // namespace platform
