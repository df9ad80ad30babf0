#pragma once

#include "ui/screens/rewards/prize_card.h"

namespace ui {

class CoinFan;
class Group;

// Animates a prize: it leaves the bag as a ball of light, or as coins or gems, becomes a card, and fades out
// when it is dismissed. Wildcards above their cap then change into what the player gets instead.
class CardAnimationTweener : public core::Behaviour {
 public:
  // Positions on a FittedBody.
  static constexpr core::Vector2 CardSize{470, 629}, CardPlace{0, 343};
  static constexpr float NameHeight = 800;
  static CardAnimationTweener& Create(theme::Parent parent, std::shared_ptr<MetagameAudioCollection> audio);

  // Positions are relative to the parent's centre. `ground` is the height on which the bag stands, if any.
  void Play(core::Vector2 startPosition, BagItemPrizeData prize, std::optional<float> ground = std::nullopt);
  void ForceReveal() { _forceReveal = true; }
  bool TryAdvanceCapReveal();  // true if this used up the tap
  void Dismiss();
  bool IsAnimating() const { return _isPlaying; }

 protected:
  void Update() override;

 private:
  enum class CapRevealStage : uint8_t { None, Wildcard, Blocked, Final };

  void RevealCard();
  void ShowCard(const BagItemPrizeData& prize, int32_t amount);
  void Fly();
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
  core::Ref<CoinFan> _coins;  // for coins and gems, in place of the ball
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
