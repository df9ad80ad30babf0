#pragma once

namespace liveops {

// The video that greets this player in the menus, kept on the device.
class IPromotionalVideoCache {
 public:
  virtual ~IPromotionalVideoCache() = default;
  virtual bool HasVideoAvailable() const = 0;
  virtual bool IsVideoReadyToBePlayed() const = 0;  // the video has been downloaded
  virtual bool IsPlayerEligible() const = 0;        // false once the player has seen the video too often
  virtual void ApplySegmentationRules(int32_t highestUnlockedTour, bool isShopUnlocked) = 0;
  virtual void RegisterImpression() = 0;
  virtual std::string VideoLocation() const = 0;
  virtual bool IsPortrait() const = 0;
};

class NullPromotionalVideoCache final : public IPromotionalVideoCache {
 public:
  bool HasVideoAvailable() const override { return false; }
  bool IsVideoReadyToBePlayed() const override { return false; }
  bool IsPlayerEligible() const override { return false; }
  void ApplySegmentationRules(int32_t, bool) override {}
  void RegisterImpression() override {}
  std::string VideoLocation() const override { return {}; }
  bool IsPortrait() const override { return false; }
};

}  // namespace liveops
