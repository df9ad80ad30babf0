/*
 * Holds everything that differs between trading cards and trading strings, so that the views and
 * popups can share their code and take a kind as a parameter. Text keys and icon names are plain
 * literals, and the statistics are pointers to member functions, called on the analytics object as
 * (*analytics.*kind.InfoSeen)(). There are two constants, and the popups keep references to them
 * and tell them apart by address, so pass them on by reference and don't copy them.
 */
#pragma once

#include "analytics/rudara_analytics.h"

namespace ui {

// The texts and statistics of the two kinds of trades. Players give spare copies of cards that can't be
// upgraded any more, or strings.
struct TradeKind {
  using Analytics = analytics::RudaraAnalytics;
  using Report = void (Analytics::*)();

  const char *TitleKey, *DescriptionKey, *ButtonKey, *GivenIcon, *TakenIcon;  // in the shop
  const char *InfoTitleKey, *InfoDescriptionKey;
  Report InfoSeen, RefreshSeen;
  const char *AvailableTitleKey, *AvailableDescriptionKey;  // for the popup that announces a trade
  Report AvailableSeen, AvailableClosed, AvailableGoToStoreClicked;
  // Unlike the reports above, these two take the outcome, so their arguments must match the
  // analytics methods exactly.
  void (Analytics::*RefreshClicked)(bool success, int32_t gems, std::string_view reason);
  void (Analytics::*Confirmation)(bool success, std::string_view reason);
  const char *RefreshReason, *PassLocation;

  // Only declared here, because the struct is incomplete until its closing brace. The definitions
  // follow below.
  static const TradeKind Cards, Strings;
};

// Being inline, the constant is one object with one address in the whole program, which
// comparisons by address rely on. The initializers must follow the order of the fields, and a
// field left out would silently become null.
inline constexpr TradeKind TradeKind::Cards{
    .TitleKey = "shop_section_maxed_cards_content_title",
    .DescriptionKey = "shop_section_maxed_cards_content_text",
    .ButtonKey = "shop_section_maxed_cards_content_button_trade",
    .GivenIcon = "racket",
    .TakenIcon = "shoes",
    .InfoTitleKey = "maxed_trade_open_confirmation_popup_title",
    .InfoDescriptionKey = "maxed_trade_info_popup_description",
    .InfoSeen = &Analytics::MaxedCardTradeInfoPopupSeen,
    .RefreshSeen = &Analytics::RefreshMaxedCardTradePopupSeen,
    .AvailableTitleKey = "maxed_trade_available_popup_title",
    .AvailableDescriptionKey = "maxed_trade_available_popup_description",
    .AvailableSeen = &Analytics::MaxedCardTradeAvailablePopupSeen,
    .AvailableClosed = &Analytics::MaxedCardTradeAvailablePopupClosed,
    .AvailableGoToStoreClicked = &Analytics::MaxedCardTradeAvailablePopupGoToStoreClicked,
    .RefreshClicked = &Analytics::RefreshMaxedCardTradeClicked,
    .Confirmation = &Analytics::MaxedCardTradeConfirmation,
    .RefreshReason = "BuyRefreshPlayerMaxedCardTrade",
    .PassLocation = "ShopMaxedOutCardsButton"};

// Both icons are the same, so the two cards in the picture differ only by tone and tilt. The
// confirmation popup repeats the title, description and button keys as literals; rename them in
// both places.
inline constexpr TradeKind TradeKind::Strings{
    .TitleKey = "string_trade_shop_title",
    .DescriptionKey = "string_trade_shop_description",
    .ButtonKey = "string_trade_shop_button",
    .GivenIcon = "strings",
    .TakenIcon = "strings",
    .InfoTitleKey = "string_trade_info_popup_title",
    .InfoDescriptionKey = "string_trade_info_popup_description",
    .InfoSeen = &Analytics::StringTradeInfoPopupSeen,
    .RefreshSeen = &Analytics::RefreshStringTradePopupSeen,
    .AvailableTitleKey = "string_trade_available_popup_title",
    .AvailableDescriptionKey = "string_trade_available_popup_description",
    .AvailableSeen = &Analytics::StringTradeAvailablePopupSeen,
    .AvailableClosed = &Analytics::StringTradeAvailablePopupClosed,
    .AvailableGoToStoreClicked = &Analytics::StringTradeAvailablePopupGoToStoreClicked,
    .RefreshClicked = &Analytics::RefreshStringTradeClicked,
    .Confirmation = &Analytics::StringTradeConfirmation,
    .RefreshReason = "BuyRefreshPlayerStringTrade",
    .PassLocation = "ShopStringsTradeButton"};

}  // namespace ui
