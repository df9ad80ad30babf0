/*
 * Describes the offers shown after a match and how they travel. The arena offer extends the plain
 * one: its bytes are the plain offer's, followed by two fields of its own.
 */
#pragma once

#include "match/netcode/messages/message_fields.h"

namespace match {

// An offer on the result screen. An empty id means that there is none.
struct MatchEndOfferMessage : IGameplayMessage {
  std::string Id, Name, Sku, ChestRewardType, PurchaseType;
  int32_t SoftCurrencyReward = 0, HardCurrencyReward = 0;
  int32_t SoftCurrencyCost = 0, HardCurrencyCost = 0;
  std::string TourID;
  // The hard currency cost goes before the soft one, unlike in the declaration above. Both are
  // int32_t, so swapping them here would exchange the two prices unnoticed for a peer with the old
  // order.
  MESSAGE_FIELDS(Id, Name, Sku, ChestRewardType, PurchaseType, SoftCurrencyReward, HardCurrencyReward,
                 HardCurrencyCost, SoftCurrencyCost, TourID)

  bool HasOffer() const { return !Id.empty(); }
};

struct MatchEndArenaOfferMessage final : MatchEndOfferMessage {
  float OfferValue = 0;
  std::string DateString;

  // The base part is written by an explicit call and must come first, as Deserialize reads it
  // first.
  void Serialize(INetworkWriter& writer) const override {
    MatchEndOfferMessage::Serialize(writer);
    writer.Write(OfferValue);
    writer.Write(DateString);
  }
  void Deserialize(INetworkReader& reader) override {
    MatchEndOfferMessage::Deserialize(reader);
    OfferValue = reader.ReadSingle();
    DateString = reader.ReadString();
  }
};

}  // namespace match
