/*
 * Stores facts about events as entries in Preferences, under keys that Wrap derives from the event
 * names. Wrap is virtual, so the same methods serve shared entries and those of a single player.
 * Flags and small counts are stored as integers, while 64-bit numbers travel as decimal text
 * through the string methods. Each change ends with a Save, so callers need not save themselves.
 */
#include "metagame/model/player/lifetime_events.h"

#include "engine/core/preferences.h"
#include "engine/core/text.h"

namespace metagame {

using core::Preferences;

bool LifetimeEvents::HasSeen(std::string_view eventName) const {
  // Compares with exactly 1, so a count of 2 written by SetIntData under the same name does not
  // pass as seen.
  return Preferences::GetInt(Wrap(eventName)) == 1;
}

bool LifetimeEvents::HasSeenAll(const Names& eventNames) const {
  // True for an empty list, while HasSeenAny is false for one.
  return std::ranges::all_of(eventNames, [&](const std::string& name) { return HasSeen(name); });
}

bool LifetimeEvents::HasSeenAny(const Names& eventNames) const {
  return std::ranges::any_of(eventNames, [&](const std::string& name) { return HasSeen(name); });
}

void LifetimeEvents::MarkSeen(std::string_view eventName, bool seen) { SetIntData(eventName, seen); }

void LifetimeEvents::MarkAllSeen(const Names& eventNames, bool seen) {
  // Bypasses MarkSeen so that one Save covers the whole list.
  for (const std::string& name : eventNames) Preferences::SetInt(Wrap(name), seen);
  Preferences::Save();
}

std::string LifetimeEvents::GetStringData(std::string_view eventName) const {
  return Preferences::GetText(Wrap(eventName));
}

void LifetimeEvents::SetStringData(std::string_view eventName, std::string_view data) {
  Preferences::SetText(Wrap(eventName), data);
  Preferences::Save();
}

int64_t LifetimeEvents::GetLongData(std::string_view eventName) const {
  // Text that is not a number reads as 0, like a missing entry.
  return core::ParseNumber<int64_t>(GetStringData(eventName)).value_or(0);
}

void LifetimeEvents::SetLongData(std::string_view eventName, int64_t data) {
  SetStringData(eventName, std::to_string(data));
}

void LifetimeEvents::IncrementLongData(std::string_view eventName, int64_t incrementStep) {
  // The first increment of a missing entry starts from 0, so a step of 1 stores "1".
  SetLongData(eventName, GetLongData(eventName) + incrementStep);
}

int32_t LifetimeEvents::GetIntData(std::string_view eventName) const {
  return Preferences::GetInt(Wrap(eventName));
}

void LifetimeEvents::SetIntData(std::string_view eventName, int32_t data) {
  Preferences::SetInt(Wrap(eventName), data);
  Preferences::Save();
}

void LifetimeEvents::ClearEvent(std::string_view eventName) {
  Preferences::Delete(Wrap(eventName));
  Preferences::Save();
}

std::string MetagameLifetimeEvents::Wrap(std::string_view eventName) const {
  return _publicId() + "_" + std::string(eventName);
}

}  // namespace metagame
