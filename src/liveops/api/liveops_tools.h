#pragma once

namespace liveops {

// Keeps popups from showing.
class IPopupBlocker {
 public:
  virtual ~IPopupBlocker() = default;
  virtual bool IsBlocked() const = 0;
  virtual void BlockPopups() = 0;
  virtual void UnblockPopups() = 0;  // one call is enough, however often they were blocked
};

class PopupBlocker final : public IPopupBlocker {
 public:
  bool IsBlocked() const override { return _isBlocked; }
  void BlockPopups() override { _isBlocked = true; }
  void UnblockPopups() override { _isBlocked = false; }

 private:
  bool _isBlocked = false;
};

// For games without popups.
class AlwaysOnPopupBlocker final : public IPopupBlocker {
 public:
  bool IsBlocked() const override { return true; }
  void BlockPopups() override {}
  void UnblockPopups() override {}
};

// Popups, rules and journeys that operators send to players while they play.
class ILiveopsTools {
 public:
  virtual ~ILiveopsTools() = default;
  virtual void Initialize() = 0;
  virtual void Dispose() = 0;
  virtual void SetToolsActive(bool active) = 0;  // false silences all tools; true restores their former state
  virtual void OnApplicationPause(bool pause) = 0;
  virtual void BlockPopups() = 0;  // while a screen has something more important to show
  virtual void UnblockPopups() = 0;
};

class NullLiveopsTools final : public ILiveopsTools {
 public:
  void Initialize() override {}
  void Dispose() override {}
  void SetToolsActive(bool) override {}
  void OnApplicationPause(bool) override {}
  void BlockPopups() override {}
  void UnblockPopups() override {}
};

}  // namespace liveops
