/*
 * Works out the conditions of rules, written as lists of words, against made-up game fields, event
 * parameters and stored counters. The fixture wires a fetcher to a fake game and hands it to a
 * calculator; its Calculate turns a result or a thrown error into text, so one table covers both.
 * Further tests share the fields among several modules through a delegator and compare the reports
 * that reach the analytics.
 */
#include "platform/rules/criteria.h"

#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "platform/api/recording_analytics.h"

namespace platform {
namespace {

struct Game final : ILiveOpsCriteriaFieldFetcher {
  json::Value Fetch(const std::string& description) override {
    return description == "level" ? json::Value(7) : json::Value();
  }
  // The list mixes numbers with a text, so $MAX and $MIN have to pass over "x" to find 12.5 and 3.
  json::Value FetchArray(const std::string& description) override {
    if (description == "none") return json::Array();
    return description == "items" ? json::Array({3, "x", 12, 12.5}) : json::Value();
  }
  // Fetch knows just "level", so "~club.leader.name" has to be found by walking down this object
  // to "Ada".
  json::Value AutoFetch(const std::string& name) override {
    return name == "club" ? json::Object({{"leader", json::Object({{"name", "Ada"}})}}) : json::Value();
  }
};

struct CriteriaTest : core::EngineTest {
  const std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
  // The order of these members matters: the fetcher is made from the counters and events, and the
  // calculator from the fetcher.
  const RulesEvents events{"", analytics};
  CounterStorage counters{core::Folders::Data(), 1};
  const CriteriaFieldFetcher fields{std::make_shared<Game>(), "com.game", counters, events};
  const CriteriaCalculator calculator{fields, events};

  // Returns "True", "False" or the error. Words are separated by blanks.
  std::string Calculate(std::string_view operation) const {
    std::vector<std::string> words;
    for (const std::string_view word : core::Split(operation, ' ')) words.emplace_back(word);
    if (operation.empty()) words.clear();
    try {
      return calculator.Calculate({"WonMatch", {{"level", "7"}, {"name", "x"}}}, words) ? "True" : "False";
    } catch (const MalformedCriteriaException& error) {
      return error.what();
    }
  }
};

TEST_F(CriteriaTest, ExpressionsAreWorkedOut) {
  counters.StoreAction(5);
  counters.StoreAction(5);
  counters.StoreEvent("WonMatch");
  logging::Capture log;
  // A missing parameter equals nothing, not even another missing one, yet 5 is greater than it.
  // Numbers compare by value, so 7 equals 7.0, while "1,500" isn't read as 1500 here. A list
  // operator may stand before or after its list: both ways the length of 4 is greater than 3. The
  // minimum of an empty list differs from 3 and is no error. The errors show the limits:
  // comparisons can't be chained, operators are case-sensitive, and exactly one bool has to be
  // left at the end.
  for (const auto& [operation, result] : std::initializer_list<std::pair<const char*, const char*>>{
           {"!event.level $GEQ 5", "True"},
           {"!event.level $EQ 7.0", "True"},
           {"!event.name $GEQ 5", "False"},
           {"!event.nothing $EQ !event.nothing", "False"},
           {"!event.nothing $NEQ 5", "True"},
           {"5 $GT !event.nothing", "True"},
           {"TRUE $GT false", "True"},
           {"apple $LT Banana", "True"},
           {"1,500 $EQ 1500", "False"},
           {"3.5x $EQ 3.5x", "True"},
           {"$ $EQ $", "True"},
           {"!counter.days.7.actions.005 $LT 3", "True"},
           {"!counter.sessions.1.actions.5 $EQ 2", "True"},
           {"!counter.days.0.triggers.WonMatch $EQ 1", "True"},
           {"!counter.sessions.1.triggers.WonMatch $EQ 1", "True"},
           {"!counter.days.7.triggers.LostMatch $EQ 0", "True"},
           {"!system.platform $EQ android", "True"},
           {"!system.bundle $EQ com.game", "True"},
           {"!system.timestamp $GT 1700000000", "True"},
           {"!random.double $LT 1", "True"},
           {"~level $EQ 7", "True"},
           {"~club.leader.name $EQ Ada", "True"},
           {"$LENGTH *items $GT 3", "True"},
           {"*items $LENGTH $GT 3", "True"},
           {"12 $LT $MAX *items", "True"},
           {"$MIN *items $EQ 3", "True"},
           {"$MIN *none $NEQ 3", "True"},
           {"*items $CONTAINS x", "True"},
           {"*items $NCONTAINS 12", "False"},
           {"*none $NCONTAINS 12", "True"},
           {"a $EQ b $EQ c", "right operand should be a field"},
           {"~club.leader $EQ 1", "left operand should be a field"},
           {"~club.members $EQ 1", "left operand should be a field"},
           {"!counter.days.7.actions.x $LT 3", "left operand should be a field"},
           {"!counter.weeks.7.actions.1 $LT 3", "left operand should be a field"},
           {"1 $EQ *items", "right operand should be a field"},
           {"1 $CONTAINS 1", "left operand should be a list"},
           {"$MAX 1", "Maxoperator requires an list operand"},
           {"1 $gt 0", "unknown operator: $gt"},
           {"$EQ 1", "binary operator requires at least two operands"},
           {"$MIN", "unary operator requires at least one operand"},
           {"true", "should have bool result"},
           {"1 2", "should have just one result operand"},
           {"", "should have just one result operand"}})
    EXPECT_EQ(Calculate(operation), result) << operation;
  // With grouped digits, a comma is dropped only inside a number: "1,500" becomes 1500, while ",5"
  // and "a,5" stay as they are. Plain words need no game, so none is given.
  const CriteriaFieldFetcher platforms(nullptr, "", counters, events, /*groupsDigits=*/true);
  for (const auto& [text, value] :
       {std::pair{"1,500", "1500"}, {"-1,500.5", "-1500.5"}, {",5", ",5"}, {"a,5", "a,5"}})
    EXPECT_EQ(json::ToText(platforms.Fetch(text, {}).value()), value);
  // If 99 were one of a hundred equally likely values, 2000 draws would miss it with a chance of
  // 0.99^2000, about two in a billion.
  for (int i = 0; i < 2000; ++i) ASSERT_EQ(Calculate("!random.percentage $LEQ 98"), "True");
}

struct Part : ILiveOpsCriteriaFieldFetcherModule {
  Part(std::string fields, int value) : fields(std::move(fields)), value(value) {}
  bool CanFetchField(const std::string& description) override {
    return fields.find(description) != fields.npos;
  }
  json::Value Fetch(const std::string&) override { return value; }
  json::Value FetchArray(const std::string&) override { return json::Array({value}); }
  // An object would not read as "1", so the test notices if a field that Fetch can answer is
  // looked up here instead.
  json::Value AutoFetch(const std::string&) override { return json::Object({{"x", value}}); }

  const std::string fields;
  const int value;
};
// A type of its own, so that the report about a field known twice can tell the modules apart by
// class name.
struct Club final : Part {
  using Part::Part;
};

TEST_F(CriteriaTest, TheFirstPartThatKnowsAFieldAnswers) {
  const auto parts = std::make_shared<CriteriaFieldFetcherDelegator>(analytics);
  parts->Add(std::make_shared<Part>("a b", 1)).Add(std::make_shared<Club>("b c", 2));
  const CriteriaFieldFetcher game(parts, "", counters, events);
  // A dash stands for no value. A list is written as JSON, where the whole number 2 appears as
  // 2.0.
  for (const auto& [field, value] : {std::pair{"~a", "1"}, {"~c", "2"}, {"*c", "[2.0]"}, {"~d", "-"}}) {
    const auto fetched = game.Fetch(field, {"E"});
    EXPECT_EQ(!fetched             ? "-"
              : fetched->IsArray() ? json::Write(*fetched)
                                   : json::ToText(*fetched),
              value)
        << field;
  }
  analytics->Events.clear();
  // Both modules know "b". The one added first answers, and a single event names them in the order
  // they were added.
  EXPECT_EQ(json::ToText(game.Fetch("~b", {"E"}).value()), "1");
  ASSERT_EQ(analytics->Events.size(), 1u);
  EXPECT_NE(analytics->Events[0].find("Part,"), std::string::npos) << analytics->Events[0];
  EXPECT_TRUE(analytics->Events[0].ends_with(R"(Club","description":"b"})")) << analytics->Events[0];
}

TEST_F(CriteriaTest, WhatMakesNoSenseIsReported) {
  // This one comparison gives two reports, because $GEQ is worked out as "==" and then ">". The
  // missing parameter and field give one report each, without a mismatch.
  Calculate("!event.name $GEQ 5");
  Calculate("!event.nothing $EQ 5");
  Calculate("~nothing $EQ 5");
  const auto mismatch = [](const char* symbol) {
    return "ra:operation-type-mismatch {\"operator\":\"" + std::string(symbol) +
           R"(","left_field_type":"System.String","left_field_value":"x","right_field_type":"System.Double","right_field_value":"5"})";
  };
  EXPECT_EQ(analytics->Events,
            (std::vector<std::string>{
                mismatch("=="), mismatch(">"),
                R"(ra:unknown-trigger-param {"trigger_name":"WonMatch","param":"nothing"})",
                R"(ra:criteria-field-not-found {"field":"~nothing","trigger_name":"WonMatch"})"}));
}

}  // namespace
}  // namespace platform
