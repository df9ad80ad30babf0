#pragma once

#include "engine/core/event.h"

namespace liveops {

// An advertiser's page of tasks that players are rewarded for. Requests new content by itself whenever the
// player has closed the page.
class IOfferwallPlacement {
 public:
  virtual ~IOfferwallPlacement() = default;

  core::Event<> ContentRequested, ContentReady, ContentUnavailable;

  virtual void Init() = 0;  // asks for its first content, once there is a connection
  virtual bool IsReady() const = 0;
  virtual void ShowContent() = 0;
};

// An offer wall without content.
class NullOfferwallPlacement final : public IOfferwallPlacement {
 public:
  void Init() override { ContentUnavailable(); }
  bool IsReady() const override { return false; }
  void ShowContent() override {}
};

}  // namespace liveops
