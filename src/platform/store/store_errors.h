/*
 * Pairs each refusal that the store decides on with a fixed code and a readable message, as
 * constants that need no instance of the struct.
 */
#pragma once

#include "platform/api/error.h"

namespace platform::store {

// Why the store itself refuses something. What its service refuses is a "ResponseError".
struct Errors {
  // The code repeats the member's name in each entry, so keep the two equal when adding one.
  // ProductNotFound here is a value, while the class of that name in this namespace is an
  // exception.
  static inline const Error NotInitialized{"NotInitialized", "Store is not initialized yet"},
      AlreadyInitialized{"AlreadyInitialized", "Store is already initialized"},
      InsufficientCurrencies{"InsufficientCurrencies",
                             "Player has insufficient currencies to complete the purchase"},
      CurrencyConversionFailed{"CurrencyConversionFailed", "Currency conversion has failed"},
      CurrencyConversionDeclined{"CurrencyConversionDeclined", "Currency conversion was declined"},
      UnrecognizedSource{"UnrecognizedSource", "Purchase source is not supported"},
      PurchaseDeclined{"PurchaseDeclined", "Purchase was declined by the player"},
      ProductNotFound{"ProductNotFound", "Product was not found"},
      ProductSupplyLimitReached{"ProductSupplyLimitReached",
                                "Product reached its supply limit and can not be purchased again"},
      PurchaseFailed{"PurchaseFailed", "Purchase has failed"};
};

}  // namespace platform::store
