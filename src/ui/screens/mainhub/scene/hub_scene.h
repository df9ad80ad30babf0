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

// The scene behind the hub: the arena of a tour, and the champion of a deck in their outfit.
class HubScene : public core::Object {
 public:
  explicit HubScene(const HubRef& hub);
  ~HubScene() override;

  MainHubCamera& Camera() const { return *_camera; }

  // The tour whose arena is shown: the player's own until another one is asked for.
  const std::string& MainHubTourId() const { return _tourId; }
  // Must also be called after a match, which leaves its own arena behind, and when an arena has been
  // downloaded.
  void SetupTourScene(bool resetVisuals);
  // Returns false if the arena isn't available now, or the player didn't want to wait for it.
  core::Task<bool> LoadTourArenaAsync(std::string tourId);

  void SetupCameraCharacter();  // shows the active deck's champion, and follows its changes
  // Shows another deck's champion until the overload above is called.
  void SetupCameraCharacter(const metagame::Deck& deck);

 private:
  std::string GetMainHubTourId() const;
  void ShowOwnTour();
  core::Task<> FetchArena();
  bool IsArenaLoaded() const;
  core::Task<> ShowNewArena();
  struct Outfit {
    std::vector<std::string> ItemIds;
    std::string SkinId;
    bool operator==(const Outfit&) const = default;
  };
  using Forms = std::vector<Outfit>;                                   // one for each of a champion's forms
  std::pair<Forms, size_t> FormsOf(const metagame::Deck& deck) const;  // and the index of the deck's form
  void ShowDeck(const metagame::Deck& deck);
  core::Task<> Dress(Forms forms);
  void ShowDownload(const Forms& forms);
  void HideDownload();
  void ShowCharacter(std::span<const assets::Look> looks);

  const HubRef _hub;
  const core::Ref<MainHubCamera> _camera;
  const core::Ref<BackgroundSceneView> _cover;
  std::string _tourId;
  bool _showsOther = false;  // shows another tour than the player's own
  bool _followsActiveDeck = true;
  Forms _forms;
  size_t _shownForm = 0;
  core::Ref<LookDownloadPanel> _download;  // while the wanted look is being downloaded
  core::Connection _inventoryChanged, _roadChanged;
};

}  // namespace ui
