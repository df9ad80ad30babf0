/*
 * Splits a popup that compares recommended decks with a champion's current one into a view, a
 * controller and a statistics session. The controller holds the list of DeckRecommendationInfo and
 * the selected index, and the view reports taps through its events and receives tabs and decks to
 * show. The controller has its own events for a confirmed deck or a single card, because equipping
 * is left to whoever created it. The session gathers the figures of one visit and ends it when
 * destroyed.
 */
#pragma once

#include "analytics/event_records.h"
#include "engine/core/task.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/lineup/deck_recommendation.h"
#include "ui/theme/widgets.h"

namespace ui {

// Declarations are enough here, because these types are held only through shared_ptr and Ref. Code
// that calls into them must include their own headers.
class IWalletViewController;
class ProfileDeckView;
class SignatureMoveIconView;
class UpgradeableAttributeView;

// The string views do not own their text, so the names and keys must outlive every copy of this
// struct. Copies also share one immutable deck.
struct DeckRecommendationInfo {
  std::string_view InternalName;  // for statistics
  DeckRecommendationStrategyKind Kind{};
  std::string_view TitleKey, DescriptionKey;
  std::shared_ptr<const metagame::Deck> Deck;
  std::optional<analytics::DeckRecommendationApplyDetails> ApplyDetails;  // none until the deck is applied
};

// Equips one of the champion's decks with the cards of a recommended deck, and with `others`.
core::Task<> ApplyDeckRecommendation(const Services& services, const DeckRecommendationInfo& recommendation,
                                     int32_t deckId, std::string_view location,
                                     std::span<const std::string> others = {});

// Collects statistics about one visit to the popup.
class DeckRecommendationAnalyticsSession {
 public:
  using TabStats = analytics::DeckRecommendationTabStats;

  DeckRecommendationAnalyticsSession(const Services& services, std::string source, std::string characterId);
  ~DeckRecommendationAnalyticsSession();  // ends the visit

  // The reference points into the session, so it must not be kept after the session is destroyed.
  const analytics::DeckRecommendationAnalyticsContext& Context() const { return _context; }
  void Open(int32_t deckIdx, int32_t currentDeckPower, bool lineupBadgeSeen, std::span<const TabStats> tabs);
  void ViewTab(const TabStats& tab);
  void TapCard(const std::string& cardId, bool canUpgrade, bool inCurrentDeck);
  void EquipCard(const std::string& cardId);
  void CountUpgrade() { ++_visit.Upgrades; }
  json::Value UpgradeParameters() const;
  void AnswerMissingUpgradesPopup(const std::string& tab, int32_t missingUpgrades, bool apply);
  // Returns the same type that DeckRecommendationInfo::ApplyDetails holds.
  analytics::DeckRecommendationApplyDetails Apply(const std::string& tab, int32_t powerBefore,
                                                  int32_t recommendedPower, int32_t powerAfter,
                                                  int32_t missingUpgrades, bool confirmedWithoutUpgrades);

 private:
  double Seconds() const;

  const Services _services;
  const analytics::DeckRecommendationAnalyticsContext _context;
  // Constant like the other members above _visit, so a session cannot be reset by assignment:
  // another visit needs a new session object.
  const double _openedAt;
  analytics::DeckRecommendationVisit _visit;
};

class DeckRecommendationView : public PopupView {
 public:
  static DeckRecommendationView& Create();

  core::Event<size_t> TabClicked;
  core::Event<metagame::ItemType> CardClicked;
  core::Event<> ConfirmClicked;

  void SetupTab(size_t index, std::string_view titleKey, int32_t power, bool isSelected);
  void ShowDeck(const Services& services, const DeckRecommendationInfo& recommendation,
                const metagame::Deck& activeDeck);

 private:
  void BuildDetails();
  void ToggleInfoPopup();
  void ShowMaxStats(bool shown);

  struct Tab {
    core::Ref<Image> ground;
    core::Ref<Text> title, power;
  };
  std::vector<Tab> _tabs;
  core::Ref<RectTransform> _tabsHolder, _deckStatsRoot;
  core::Ref<Text> _explanationLabel;
  core::Ref<SignatureMoveIconView> _signatureMove;
  core::Ref<ProfileDeckView> _deckView;
  core::Ref<AnimatedButton> _confirmButton;
  std::vector<core::Ref<UpgradeableAttributeView>> _statsList;
};

// The best decks for a champion, compared with the current one. Players can upgrade the cards, and equip one
// of these decks.
class DeckRecommendationViewController : public PopupViewController<DeckRecommendationView> {
 public:
  DeckRecommendationViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                                   std::string characterId, int32_t activeDeckId,
                                   std::string analyticsSource);
  ~DeckRecommendationViewController() override;

  // Passes a reference, not a copy. A handler that continues later, as a task can, needs its own
  // copy of the info, or must be sure that the referenced one still exists.
  core::Event<const DeckRecommendationInfo&> Confirmed;  // the popup's creator equips the deck
  core::Event<const std::string&> ItemSelected;          // the id of a single card to equip

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  const metagame::Deck& CurrentDeck() const;
  // Has no bounds check: the list must be filled and _selectedIndex must be below its size. On an
  // empty list even the initial index 0 is out of range. The reference is lost when the vector is
  // rebuilt, so fetch it again afterwards.
  const DeckRecommendationInfo& Selected() const { return _recommendedDecks[_selectedIndex]; }
  void CalculateRecommendedDecks();
  void SelectOpeningTab();
  void Refresh();
  void Show();
  DeckRecommendationAnalyticsSession::TabStats StatsOf(size_t index) const;
  void OnTabClicked(size_t index);
  void OnCardClicked(metagame::ItemType type);
  void OnConfirm();
  void Apply(bool confirmedWithoutUpgrades);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::string _characterId, _analyticsSource;
  const int32_t _activeDeckId;
  // Members are initialized in the order of declaration, so the engine's initializer may read the
  // members above it, but not those below.
  const DeckRecommendationEngine _engine;
  std::vector<DeckRecommendationInfo> _recommendedDecks;
  size_t _selectedIndex = 0;
  // Null until a session is assigned. Resetting or replacing it runs the session's destructor and
  // therefore ends the visit.
  std::unique_ptr<DeckRecommendationAnalyticsSession> _analyticsSession;
  // Declared last and so destroyed first, while the decks and the session still exist.
  core::Connection _inventoryChanged;
};

std::shared_ptr<DeckRecommendationViewController> CreateDeckRecommendationViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string characterId,
    int32_t activeDeckId, std::string analyticsSource);

}  // namespace ui
