/*
 * Ties the rule set's members to their names in serialized form. Triggers hold rules, and rules
 * point by id to criteria and actions, which stand in lists of their own.
 */
#include "platform/api/rule_set.h"

#include "engine/core/fields.h"

// A reference is a record with an id, not a bare number.
FIELDS(platform::ApiConfig::Id, {"id", &R::id})
FIELDS(platform::ApiConfig::Rule, {"id", &R::id}, {"criteria", &R::criteria}, {"action", &R::action})
FIELDS(platform::ApiConfig::Trigger, {"id", &R::id}, {"event_name", &R::event_name}, {"rules", &R::rules})
FIELDS(platform::ApiConfig::Criteria, {"id", &R::id}, {"operation", &R::operation})
FIELDS(platform::ApiConfig::Action, {"id", &R::id}, {"type", &R::type}, {"payload", &R::payload},
       {"composable", &R::composable})
FIELDS(platform::ApiConfig, {"triggers", &R::triggers}, {"criteria", &R::criteria}, {"actions", &R::actions})
