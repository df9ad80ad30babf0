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
  core::Task<> FetchArena();
  void UpdateTourScene();
  core::Task<> Dress(std::vector<std::string> itemIds, std::string skinId);
  void ShowDeck(const metagame::Deck& deck);
  void ShowCharacter(const assets::Look& look);

  const HubRef _hub;
  const core::Ref<MainHubCamera> _camera;
  std::string _tourId;
  bool _showsOther = false;  // than the player's own
  bool _followsActiveDeck = true;
  std::vector<std::string> _itemIds;  // that he wears
  std::string _skinId;
  core::Connection _inventoryChanged, _roadChanged;
};

}  // namespace ui
