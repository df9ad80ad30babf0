#pragma once

#include "ui/screens/rewards/prize_card.h"

namespace ui {

class CoinFan;
class Group;

// A prize on its way: it leaves the bag as a ball of light, or as coins and gems, becomes a card, and fades when it is
// dismissed.
// Wildcards above their cap change before the player's eyes into what he gets for them.
class CardAnimationTweener : public core::Behaviour {
 public:
  // On a FittedBody.
  static constexpr core::Vector2 CardSize{470, 629}, CardPlace{0, 343};
  static constexpr float NameHeight = 800;
  static CardAnimationTweener& Create(theme::Parent parent, std::shared_ptr<MetagameAudioCollection> audio);

  // Seen from the parent's middle. The ground is that of its bag, if it comes out of one.
  void Play(core::Vector2 startPosition, BagItemPrizeData prize, std::optional<float> ground = std::nullopt);
  void ForceReveal() { _forceReveal = true; }
  bool TryAdvanceCapReveal();  // true: that was what the tap was for
  void Dismiss();
  bool IsAnimating() const { return _isPlaying; }

 protected:
  void Update() override;

 private:
  enum class CapRevealStage : uint8_t { None, Wildcard, Blocked, Final };

  void RevealCard();
  void ShowCard(const BagItemPrizeData& prize, int32_t amount);
  void PlayAppearanceSound() const;
  void PlayCardRevealSound() const;
  void EnterCapStage(CapRevealStage stage);
  void AdvanceCap(float seconds);
  void RevealCapConvertedCard();
  void ShowBlock(float strength);
  void Crack(float seconds);

  std::shared_ptr<MetagameAudioCollection> _audioPlayer;
  core::Ref<Group> _canvasGroup;
  core::Ref<Image> _rays, _ball, _flash;
  core::Ref<CoinFan> _coins;  // in place of the ball
  core::Ref<RectTransform> _cardHolder;
  core::Ref<CardView> _card;
  core::Ref<Text> _labelName, _labelRarity, _cardReceivedAmount;
  core::Ref<Image> _block, _cracks;
  core::Ref<Text> _inventoryNumber;

  BagItemPrizeData _cardData;
  core::Vector2 _startPosition;
  std::optional<float> _ground;
  bool _isPlaying = false, _forceReveal = false, _shouldDismiss = false;
  float _elapsedTime = 0;
  CapRevealStage _capStage = CapRevealStage::None;
  float _capStageTimer = 0, _crackTime = 0;
};

}  // namespace ui
