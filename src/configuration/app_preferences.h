#pragma once

namespace configuration {

// The player's settings, which survive restarts.
class IRudaraPreferences {
 public:
  virtual ~IRudaraPreferences() = default;
  virtual bool GetMusicEnabled() const = 0;
  virtual void EnableMusic(bool isOn) = 0;
  virtual bool GetSfxEnabled() const = 0;
  virtual void EnableSfx(bool isOn) = 0;
  virtual std::optional<bool> GetStrokeTypeIndicatorEnabled() const = 0;  // none: he never chose
  virtual void EnableStrokeTypeIndicator(bool isOn) = 0;
  virtual bool GetChatMuted() const = 0;
  virtual void ToggleChat() = 0;
  virtual std::optional<float> GetSwipeSensitivity() const = 0;  // none: he never chose
  virtual void SetSwipeSensitivity(float modifier) = 0;
  virtual void RevertToDefaults() = 0;  // the swipe sensitivity alone
};

class RudaraAppPreferences final : public IRudaraPreferences {
 public:
  using SwitchSound = std::function<void(bool music, bool sfx)>;
  // Called at once and after each change. Whoever only reads or changes other settings needs none.
  explicit RudaraAppPreferences(SwitchSound switchSound = [](bool, bool) {});

  bool GetMusicEnabled() const override;
  void EnableMusic(bool isOn) override;
  bool GetSfxEnabled() const override;
  void EnableSfx(bool isOn) override;
  std::optional<bool> GetStrokeTypeIndicatorEnabled() const override;
  void EnableStrokeTypeIndicator(bool isOn) override;
  bool GetChatMuted() const override;
  void ToggleChat() override;
  std::optional<float> GetSwipeSensitivity() const override;
  void SetSwipeSensitivity(float modifier) override;
  void RevertToDefaults() override;

 private:
  const SwitchSound _switchSound;
};

}  // namespace configuration
