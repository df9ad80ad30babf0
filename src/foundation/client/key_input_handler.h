#pragma once

namespace foundation {

// Handles the device's own keys.
class IKeyInputHandler {
 public:
  virtual ~IKeyInputHandler() = default;
  std::function<void()> EscapeKeyUp, MenuKeyUp;
  virtual void Update() = 0;  // call once a frame
};

// Calls at most one handler a frame, "back" before "menu". A gamepad's right face button counts as "back",
// too.
class KeyInputHandler final : public IKeyInputHandler {
 public:
  bool ConsumesKeys = false;  // hides a handled key from the handlers that update later in the frame
  void Update() override;
};

class NullKeyInputHandler final : public IKeyInputHandler {
 public:
  void Update() override {}
};

// What a screen does when the back or menu key is released.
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
