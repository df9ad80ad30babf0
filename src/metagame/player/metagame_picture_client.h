#pragma once

#include "engine/core/task.h"
#include "engine/ui/sprite.h"
#include "metagame/caches/metagame_cache.h"

namespace metagame {

using PlayerPicture = std::shared_ptr<ui::Sprite>;

// Pictures of players that have come, by their whole addresses.
class PictureCache final : public MetagameCache<PictureCache> {
 public:
  PlayerPicture GetPicture(const std::string& url) const {  // null: none yet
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

// Fetches pictures of players from wherever their login providers keep them. Who has none, or one that can't
// be had, gets the placeholder.
//
//   client->GetPicture(player.ProviderUserPicURL).Then(this, [this](const auto& picture) { … picture.Get() … });
class MetagamePictureClient {
 public:
  MetagamePictureClient(std::shared_ptr<PictureCache> pictureCache, std::string accessToken,
                        PlayerPicture placeholder = ui::Sprites::Find("avatar"))
      : _pictureCache(std::move(pictureCache)),
        _accessToken(std::move(accessToken)),
        _placeholder(std::move(placeholder)) {}

  // The time-out is in seconds.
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
