#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"

namespace assets {
struct Look;
}
namespace metagame {
class Deck;
}

namespace ui {

class BackgroundSceneView;
class LookDownloadPanel;
class MainHubCamera;

// What stands behind the hub: the arena of a tour, and the champion of a deck in his outfit.
class HubScene : public core::Object {
 public:
  explicit HubScene(const HubRef& hub);
  ~HubScene() override;

  MainHubCamera& Camera() const { return *_camera; }

  // The tour's whose arena shows; the player's own until another is asked for.
  const std::string& MainHubTourId() const { return _tourId; }
  // Also after a match, which leaves its own behind, and once a downloaded one has come.
  void SetupTourScene(bool resetVisuals);
  // False: its arena can't be had now, or the player didn't want to wait for it.
  core::Task<bool> LoadTourArenaAsync(std::string tourId);

  void SetupCameraCharacter();                            // of the active deck, whichever that will be
  void SetupCameraCharacter(const metagame::Deck& deck);  // of another one, until the former is called

 private:
  std::string GetMainHubTourId() const;
  void FollowOwnTour();
  core::Task<> FetchArena();
  bool IsArenaLoaded() const;
  core::Task<> ShowNewArena();
  struct Outfit {
    std::vector<std::string> ItemIds;
    std::string SkinId;
    bool operator==(const Outfit&) const = default;
  };
  using Forms = std::vector<Outfit>;                                   // of a champion: one, or two
  std::pair<Forms, size_t> FormsOf(const metagame::Deck& deck) const;  // and which one the deck is of
  void ShowDeck(const metagame::Deck& deck);
  core::Task<> Dress(Forms forms);
  void ShowDownload(const Forms& forms);
  void HideDownload();
  void ShowCharacter(std::span<const assets::Look> looks);

  const HubRef _hub;
  const core::Ref<MainHubCamera> _camera;
  const core::Ref<BackgroundSceneView> _cover;
  std::string _tourId;
  bool _showsOther = false;  // than the player's own
  bool _followsActiveDeck = true;
  Forms _forms;
  size_t _shownForm = 0;
  core::Ref<LookDownloadPanel> _download;  // while the look that is wanted hasn't come
  core::Connection _inventoryChanged, _roadChanged;
};

}  // namespace ui
