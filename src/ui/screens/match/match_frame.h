#pragma once

#include "engine/core/completion.h"
#include "engine/core/event.h"
#include "foundation/client/key_input_handler.h"
#include "match/assembly/client/match_screen.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace match {
class IMatchHandler;
}
namespace presentation {
class GameplayViewController;
}

namespace ui {

class IEndMatchScreen;
class NotificationBannerHandler;
class SceneWireframe;
struct ShownMatch;

// Everything around a match, over all other screens: loading views, popups about the connection, the match's
// own screen, and the one at its end.
class MatchFrame final : public core::Object, public match::IMatchScreen {
 public:
  // Takes the session's services. Screens over the match get services of their own.
  explicit MatchFrame(const Services& services);
  void Close();  // the match and its screens hold each other until then

  // Requesters for which PresentLoading has a text of its own. A match that starts dismisses `Build`.
  static constexpr std::string_view Search = "search", Build = "loading";

  // `handler` controls the match from now on.
  void Show(const ShownMatch& match, std::shared_ptr<match::IMatchHandler> handler,
            std::shared_ptr<IEndMatchScreen> endMatch);
  void Introduce(const ShownMatch& match, std::function<void()> shown);  // shows who plays whom
  void ShowMessage(std::string_view textKey, std::function<void()> closed = nullptr);

  void Present(ViewController::Pointer screen);  // until the match shows its own
  const std::shared_ptr<SceneWireframe>& Wireframe() const { return _wireframe; }

  bool HasEnded() const { return _hasEnded; }

  void PresentLoading(std::string_view requester) override;
  void DismissLoading(std::string_view requester) override;
  void PresentConnectionError(std::string_view requester, std::function<void()> retry) override;
  void PresentDisconnectedError(std::string_view requester, std::function<void()> leave) override;
  void OnMatchEnded() override;
  void PresentEndMatch() override;

 private:
  void OnBackKey();
  void LendCursor();

  const std::shared_ptr<SceneWireframe> _wireframe;
  const std::shared_ptr<ClientServices> _services;      // for screens over the match
  const core::Ref<NotificationBannerHandler> _banners;  // null: no banners
  core::Completion _holdsBanners;                       // they would cover scores, winner and result
  std::shared_ptr<presentation::GameplayViewController> _screen;
  std::shared_ptr<IEndMatchScreen> _endMatch;
  foundation::KeyInputHandler _keys;
  core::Connection _keysStep;
  bool _hasEnded = false, _isAsking = false;
};

}  // namespace ui
