#pragma once

namespace match {
struct RandomBuffStats;
}

namespace presentation {

// The icon of a character's skill beside the score. The match reports the skill's state to it in every step.
class IGameplayCharacterSkillsHUDViewController {
 public:
  virtual ~IGameplayCharacterSkillsHUDViewController() = default;

  virtual void ActivateRandom(const match::RandomBuffStats& stats, int32_t officialRally) = 0;
  virtual void SetSpeedHandicapActive(bool active) = 0;
  virtual void SetStartingStrokesActive(bool active) = 0;
  virtual void SetLuckyActive(bool active) = 0;
  virtual void SetTopspinActive(bool active) = 0;
  virtual void SetBackspinActive(bool active) = 0;
  virtual void SetCriticalActive(bool active) = 0;
  virtual void SetForehandCounterActive(bool active) = 0;
  virtual void SetBackhandCounterActive(bool active) = 0;
  virtual void SetServeCounterActive(bool active) = 0;
  virtual void SetStaminaFreezeActive(bool active) = 0;
  virtual void SetLongCatchActive(bool active) = 0;
  virtual void SetQuickCatchActive(bool active) = 0;
};

}  // namespace presentation
