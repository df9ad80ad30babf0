/*
 * Declares the home tile of the tower of fortune and the states its label can show. Present and
 * Dismiss belong together, because the provider's observer is added in one and removed in the
 * other.
 */
#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/task.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace assets {
class CircularLoaderView;
}
namespace metagame {
class TowerOfFortuneProvider;
}

namespace ui {

class HomeTile;
class TowerOfFortuneAssetsFactory;

// The values serve as indices into the table of looks in SetupTowerOfFortune, so a new or moved
// state needs the same change there.
ENUM(TowerOfFortuneWidgetState, int32_t, FreeEntry, Playing, PaidEntry, AdsEntry)

// Leads to the tower of fortune while it is open. A run that the player has left ends when they come home.
class TowerOfFortuneButton final : public HomePart {
 public:
  TowerOfFortuneButton(const HubRef& hub, MainMenuView& home);
  void Present() override;
  void Update() override { SetupTowerOfFortune(); }
  void Dismiss() override;

  void TryOpenTowerOfFortunePopup();
  TowerOfFortuneWidgetState GetTowerOfFortuneWidgetState() const;

 private:
  metagame::TowerOfFortuneProvider& Tower() const;
  int64_t Now() const;
  bool IsOpen() const;
  core::Task<> LoadAssets();
  void SetupTowerOfFortune();
  void OnTowerChanged(const metagame::TowerOfFortuneProvider&) { SetupTowerOfFortune(); }
  void FinishPendingTowerOfFortune();
  void ShowTowerOfFortunePopup();

  const std::shared_ptr<TowerOfFortuneAssetsFactory> _assets;
  const core::Ref<HomeTile> _tile;
  core::Ref<assets::CircularLoaderView> _loader;
  // The state drawn last, or empty before the first drawing. It is kept while the tile is hidden.
  std::optional<TowerOfFortuneWidgetState> _shown;
};

}  // namespace ui
