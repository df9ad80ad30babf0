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
  virtual std::optional<bool> GetStrokeTypeIndicatorEnabled() const = 0;  // nullopt if never chosen
  virtual void EnableStrokeTypeIndicator(bool isOn) = 0;
  virtual bool GetChatMuted() const = 0;
  virtual void ToggleChat() = 0;
  virtual std::optional<float> GetSwipeSensitivity() const = 0;  // nullopt if never chosen
  virtual void SetSwipeSensitivity(float modifier) = 0;
  virtual void RevertToDefaults() = 0;  // only the swipe sensitivity
};

class RudaraAppPreferences final : public IRudaraPreferences {
 public:
  using SwitchSound = std::function<void(bool music, bool sfx)>;
  // `switchSound` is called at once and after each change of the sound settings. Code that uses only other
  // settings can leave it out.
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
