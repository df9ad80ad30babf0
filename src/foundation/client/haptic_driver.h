#pragma once

namespace foundation {

// What makes the device vibrate.
class IHapticDriver {
 public:
  virtual ~IHapticDriver() = default;
  virtual std::string_view Name() const = 0;
  virtual bool IsSupported() const = 0;
  virtual bool SupportsControllableIntensity() const = 0;
  virtual void Transient(float intensity, float sharpness) = 0;
  virtual void Continuous(float intensity, float sharpness, float duration) = 0;
};

// Vibrates the player's gamepad: the slow motor plays dull vibrations, the fast one sharp ones. Without a
// gamepad, calls are only logged.
class PackageHapticDriver final : public IHapticDriver {
 public:
  std::string_view Name() const override { return "PackageHapticDriver"; }
  bool IsSupported() const override { return true; }
  bool SupportsControllableIntensity() const override { return true; }
  void Transient(float intensity, float sharpness) override { Continuous(intensity, sharpness, 0.03f); }
  void Continuous(float intensity, float sharpness, float duration) override;
};

class NullHapticDriver final : public IHapticDriver {
 public:
  std::string_view Name() const override { return "NullHapticDriver"; }
  bool IsSupported() const override { return false; }
  bool SupportsControllableIntensity() const override { return false; }
  void Transient(float, float) override {}
  void Continuous(float, float, float) override {}
};

}  // namespace foundation
