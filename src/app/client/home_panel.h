#pragma once

#include "app/client/played_match.h"
#include "engine/core/event.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace metagame {
class ExternalRequestHandler;
class IMetagamePlayerCacheReadonly;
}
namespace ui {
class Text;
}

namespace app {

class ReplayPlayer;

class HomePanelView : public ui::CanvasView {
 public:
  static HomePanelView& Create();

  core::Event<> PlayClicked;
  void Setup(const std::string& name, int32_t trophies, int64_t coins, int32_t gems);

 private:
  core::Ref<ui::Text> _name, _trophies, _coins, _gems;
};

// Where players land as long as there is no home screen: says what they have, and lets them play each other.
class HomePanelViewController final : public ui::ViewControllerImplementation<HomePanelView> {
 public:
  // `match` has what all matches of this program share.
  HomePanelViewController(const ui::Services& services, PlayedMatchOptions match,
                          std::shared_ptr<const ui::MetagameAudioCollection> sounds);
  ~HomePanelViewController() override;

 protected:
  void Present() override;  // first the replay whose link has brought the player here

 private:
  void OnReplayLeft();
  void Show(const metagame::IMetagamePlayerCacheReadonly& player);
  void OnPlay();
  void OnMatchEnded(bool playsAgain);
  core::Task<> UpdatePlayer();

  const ui::Services _services;
  const PlayedMatchOptions _options;
  const std::shared_ptr<const ui::MetagameAudioCollection> _sounds;
  const std::shared_ptr<metagame::ExternalRequestHandler> _requests;
  std::shared_ptr<PlayedMatch> _match;
  std::shared_ptr<ReplayPlayer> _replay;
  core::Connection _playsAgain, _left;
};

}  // namespace app
