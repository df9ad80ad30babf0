#include "metagame/player/metagame_picture_client.h"

#include "engine/core/worker_task.h"
#include "engine/http/http_client.h"
#include "engine/render/texture.h"
#include "platform/modules/logger.h"

namespace metagame {

// Players choose their own pictures, so these must not exhaust the memory of other players' devices.
static constexpr size_t kMaxBytes = 1 << 20;
static constexpr int kMaxPixels = 2048;  // in width and height

// Decodes on another thread, as a large picture takes longer than a frame.
static core::Task<std::shared_ptr<render::Texture>> Decode(std::string file, std::string name) {
  static core::Workers workers;
  return core::RunOn(workers, [file = std::move(file), name = std::move(name)] {
    return render::Texture::Decode(std::as_bytes(std::span(file)), name, kMaxPixels);
  });
}

static core::Task<PlayerPicture> Fetch(std::string baseUrl, std::string url, double timeout,
                                       core::CancelToken token, std::shared_ptr<PictureCache> cache,
                                       PlayerPicture placeholder) {
  http::Request request{.url = url, .timeout = timeout, .maxBytes = kMaxBytes};
  const auto answer = http::Send(std::move(request), token);
  co_await answer.Ended();
  token.ThrowIfCancelled();
  bool isLasting = true;  // the next try would fail for the same reason
  try {
    const http::Response& response = answer.Get();
    if (!response.IsSuccess()) {
      isLasting = !response.IsWorthRepeating();
      throw core::InvalidOperation(response.HasAnswer() ? "status " + std::to_string(response.status)
                                                        : response.error);
    }
    const auto picture = std::make_shared<ui::Sprite>(co_await Decode(response.body, baseUrl));
    cache->UpdateCache(url, picture);
    placeholder = picture;
  } catch (const std::exception& error) {
    platform::Logger::LogError(
        "Failed to fetch player picture using the provided URL. Error: {error}. URL: {url}",
        {error.what(), baseUrl});
    if (isLasting) cache->UpdateCache(url, placeholder);
  }
  token.ThrowIfCancelled();  // the view may show somebody else by now
  co_return placeholder;
}

std::string MetagamePictureClient::BuildFullPictureUrl(const std::string& baseUrl) const {
  const std::string url = baseUrl + "?height=128&width=128";
  return _accessToken.empty() ? url : url + "&access_token=" + _accessToken;
}

PlayerPicture MetagamePictureClient::GetCachedPictureOrPlaceholder(const std::string& baseUrl) const {
  const PlayerPicture picture = _pictureCache->GetPicture(BuildFullPictureUrl(baseUrl));
  return picture ? picture : _placeholder;
}

core::Task<PlayerPicture> MetagamePictureClient::GetPicture(const std::string& baseUrl, double requestTimeout,
                                                            core::CancelToken token) const {
  if (baseUrl.empty()) return core::Task<PlayerPicture>::Completed(_placeholder);
  const std::string url = BuildFullPictureUrl(baseUrl);
  if (PlayerPicture picture = _pictureCache->GetPicture(url))
    return core::Task<PlayerPicture>::Completed(std::move(picture));
  return Fetch(baseUrl, url, requestTimeout, std::move(token), _pictureCache, _placeholder);
}

}  // namespace metagame
