#pragma once

#include "ui/framework/scene_wireframe.h"

namespace ui {

// Keeps the loading screen open while this object exists, unless Hide is called.
class LoadingRequest {
 public:
  LoadingRequest(std::shared_ptr<ISceneWireframe> wireframe, std::string requesterId)
      : _wireframe(std::move(wireframe)), _requesterId(std::move(requesterId)) {
    Show();
  }
  ~LoadingRequest() { Hide(); }
  LoadingRequest(const LoadingRequest&) = delete;

  void Show() {
    if (!std::exchange(_isShown, true)) _wireframe->PresentLoadingView(_requesterId);
  }
  void Hide() {
    if (std::exchange(_isShown, false)) _wireframe->DismissLoading(_requesterId);
  }

 private:
  const std::shared_ptr<ISceneWireframe> _wireframe;
  const std::string _requesterId;
  bool _isShown = false;
};

}  // namespace ui
