#pragma once

#include "engine/core/task.h"
#include "engine/ui/sprite.h"
#include "metagame/caches/metagame_cache.h"

namespace metagame {

using PlayerPicture = std::shared_ptr<ui::Sprite>;

// Downloaded pictures of players, by their full addresses. A picture that can't be loaded is stored as the
// placeholder, so that nobody asks for it again.
class PictureCache final : public MetagameCache<PictureCache> {
 public:
  PlayerPicture GetPicture(const std::string& url) const {  // null if not downloaded yet
    const auto picture = _pictures.find(url);
    return picture == _pictures.end() ? nullptr : picture->second;
  }
  void UpdateCache(const std::string& url, PlayerPicture picture) {
    _pictures[url] = std::move(picture);
    NotifyObservers();
  }

 private:
  std::unordered_map<std::string, PlayerPicture> _pictures;
};

// Downloads pictures of players from their login providers. The placeholder stands for pictures that don't
// exist or can't be loaded.
//
//   client->GetPicture(url).Then(this, [this](const auto& picture) { … picture.Get() … });
class MetagamePictureClient {
 public:
  MetagamePictureClient(std::shared_ptr<PictureCache> pictureCache, std::string accessToken,
                        PlayerPicture placeholder = ui::Sprites::Find("avatar"))
      : _pictureCache(std::move(pictureCache)),
        _accessToken(std::move(accessToken)),
        _placeholder(std::move(placeholder)) {}

  // `requestTimeout` is in seconds.
  core::Task<PlayerPicture> GetPicture(const std::string& baseUrl, double requestTimeout = 10,
                                       core::CancelToken token = {}) const;
  PlayerPicture GetCachedPictureOrPlaceholder(const std::string& baseUrl) const;
  const PlayerPicture& GetPlaceholderPicture() const { return _placeholder; }

 private:
  std::string BuildFullPictureUrl(const std::string& baseUrl) const;

  const std::shared_ptr<PictureCache> _pictureCache;
  const std::string _accessToken;  // may be empty
  const PlayerPicture _placeholder;
};

}  // namespace metagame
