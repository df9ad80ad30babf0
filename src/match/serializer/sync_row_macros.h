#pragma once

#include "match/ecs/spare.h"
#include "match/serializer/sync_row.h"

// For the .cpp files that list components: FIELDS_OF(Ball, c.Id, c.ParametricTime) declares how one travels,
// ROW(Ball) and FLAG_ROW(Let) put it into a list.

namespace match::sync {

template <class Component, void (*Fields)(Component&, SnapshotFields&)>
void Visit(void* component, SnapshotFields& fields) {
  Fields(*static_cast<Component*>(component), fields);
}

template <class Component, void (*Fields)(Component&, SnapshotFields&)>
void Read(ecs::Entity& entity, uint16_t number, SnapshotFields& fields) {
  ecs::Spare<Component> spare(entity, number);
  *spare = Component();
  Fields(*spare, fields);
  spare.Replace();
}

}  // namespace match::sync

#define FIELDS_OF(Name, ...) \
  void Name##Fields(Name##Component& c, SnapshotFields& f) { f(__VA_ARGS__); }

#define SYNC_NUMBERS(Name) \
#Name, RemoteStateComponentsLookup::Name, GameComponentsLookup::Name, HistoryComponentsLookup::Name

#define ROW(Name, ...)                                                        \
  {                                                                           \
    SYNC_NUMBERS(Name), &sync::Visit<Name##Component, Name##Fields>,          \
        &sync::Read<Name##Component, Name##Fields> __VA_OPT__(, ) __VA_ARGS__ \
  }
#define FLAG_ROW(Name) \
  { SYNC_NUMBERS(Name) }
