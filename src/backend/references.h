#pragma once

#include "engine/core/json.h"

namespace metagame {
struct MetagameConfigCollection;
}

namespace backend {

// Throws for the first id that a document names and none defines: "events/leagues/junior/minTour: there is no
// tour Tour9". `titles` is the document with the players' titles.
void CheckReferences(const std::string& document, const json::Value& content,
                     const metagame::MetagameConfigCollection& configs, const json::Value& titles);

// Throws for the first prize that the game can't show where the document gives it: players couldn't claim it, or
// wouldn't notice it.
void CheckShown(const std::string& document, const json::Value& content,
                const metagame::MetagameConfigCollection& configs, const json::Value& titles);

// Throws for the first price, fee or prize that is below zero, or written as text:
// "tours/Tour1/registrationFee/value: ...". Also throws for a prize without an amount, and for a list whose rows
// count from some number of trophies or points on, if these numbers don't rise.
void CheckAmounts(const std::string& document, const json::Value& content);

// Throws for the first card that can reach a level for which it has no "physics", and for the first signature
// move that lacks a factor at a higher level.
void CheckLevels(const std::string& document, const json::Value& content);

// Throws for the first thing that players may have and that only the former documents list, such as a card,
// the highest level of a card or signature move, an outfit, a league or a kind of bag. `former` and `latest`
// hold all documents by name.
void CheckNothingIsGone(const json::Value& former, const json::Value& latest);

// `passedOver` are the places of members that no parser has read. Throws for the first, as it must be
// misspelt, except in "metadata", which may hold anything.
void CheckMembers(const std::vector<std::string>& passedOver);

}  // namespace backend
