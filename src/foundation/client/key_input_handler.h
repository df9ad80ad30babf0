#pragma once

namespace foundation {

// The device's own keys.
class IKeyInputHandler {
 public:
  virtual ~IKeyInputHandler() = default;
  std::function<void()> EscapeKeyUp, MenuKeyUp;
  virtual void Update() = 0;  // once a frame
};

// Calls one of them a frame at most, "back" before "menu". A gamepad's right face button is "back" as well.
class KeyInputHandler final : public IKeyInputHandler {
 public:
  bool KeepsKeys = false;  // those that update later in a frame don't hear of a key that it has handled
  void Update() override;
};

class NullKeyInputHandler final : public IKeyInputHandler {
 public:
  void Update() override {}
};

// What screens do when such a key is let go.
class IAndroidKeyInput {
 public:
  virtual ~IAndroidKeyInput() = default;
  virtual void Subscribe(std::function<void()> onBackKeyPress, std::function<void()> onMenuKeyPress) = 0;
  virtual void Unsubscribe() = 0;
};

class NullAndroidKeyInput final : public IAndroidKeyInput {
 public:
  void Subscribe(std::function<void()>, std::function<void()>) override {}
  void Unsubscribe() override {}
};

class AndroidKeyInput final : public IAndroidKeyInput {
 public:
  explicit AndroidKeyInput(std::shared_ptr<IKeyInputHandler> inputHandler)
      : _inputHandler(std::move(inputHandler)) {}
  void Subscribe(std::function<void()> onBackKeyPress, std::function<void()> onMenuKeyPress) override;
  void Unsubscribe() override { Subscribe(nullptr, nullptr); }

 private:
  std::shared_ptr<IKeyInputHandler> _inputHandler;
};

}  // namespace foundation
