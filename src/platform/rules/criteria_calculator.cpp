/*
 * Evaluates one expression, given word by word, to true or false. Calculate turns each word into
 * an operator or fetches it as a field, and pushes it onto CriteriaStacks, which applies a unary
 * operator as soon as a binary one follows and the rest in Finish, from the last to the first. A
 * comparison's result can't be an operand again, so an expression succeeds only with exactly one
 * comparison. Malformed expressions throw MalformedCriteriaException, while values of different
 * types are reported through RulesEvents and merely fail to compare.
 */
#include <unicode/ucol.h>

#include "platform/api/rule_set.h"
#include "platform/rules/criteria.h"

namespace platform {

namespace {

// In the order of ApiConfig::Criteria::Operators. The unary operators come first.
enum class CriteriaOperator : uint8_t {
  Length,
  Max,
  Min,
  GreaterThan,
  LessThan,
  GreaterThanOrEqual,
  LessThanOrEqual,
  Equal,
  NotEqual,
  Contains,
  DoesNotContains
};

// Orders texts as a dictionary would, so "apple" comes before "Banana", although its first byte is
// greater. The collator is opened once and kept. If ICU can't open it, the texts are compared by
// their bytes.
std::strong_ordering CompareByAlphabet(std::string_view left, std::string_view right) {
  UErrorCode status = U_ZERO_ERROR;
  static UCollator* const everyLanguage = ucol_open("", &status);
  if (!everyLanguage) return left <=> right;
  return ucol_strcollUTF8(everyLanguage, left.data(), int32_t(left.size()), right.data(),
                          int32_t(right.size()), &status) <=> 0;
}

bool IsUnary(CriteriaOperator operation) { return operation < CriteriaOperator::GreaterThan; }

// A field (null if it is empty), a list of fields, or nothing. The result of a comparison can't be used as a
// field.
struct CriteriaOperand {
  // nullopt: there is no such field, and using it throws. A JSON null is an empty field, which can
  // be compared.
  std::optional<json::Value> value;
  bool isResult = false;

  bool IsList() const { return value && value->IsArray(); }
  const json::Value& Field(std::string_view side) const {
    if (!value || value->IsArray() || isResult)
      throw MalformedCriteriaException(std::string(side) + " operand should be a field");
    return *value;
  }
};

class CriteriaStacks {
 public:
  explicit CriteriaStacks(const RulesEvents& events) : _events(events) {}

  void Push(CriteriaOperand operand) { _operands.push_back(std::move(operand)); }
  // A waiting unary operator has to be applied before a binary one is pushed. In {"$LENGTH",
  // "*friends", "$GT", "0"}, Length turns the list into a number first. Otherwise Finish would
  // start with GreaterThan, find a list on its left and throw.
  void Push(CriteriaOperator operation) {
    while (!_operators.empty() && IsUnary(_operators.back()) && !IsUnary(operation)) Resolve();
    _operators.push_back(operation);
  }
  bool Finish() {
    while (!_operators.empty()) Resolve();
    if (_operands.size() != 1) throw MalformedCriteriaException("should have just one result operand");
    // Refuses a lone field, even if it is a boolean. Only Resolve sets isResult, together with a
    // boolean value, so Bool() below fits.
    if (!_operands[0].isResult) throw MalformedCriteriaException("should have bool result");
    return _operands[0].value->Bool();
  }

 private:
  using enum CriteriaOperator;

  CriteriaOperand Pop() {
    CriteriaOperand last = std::move(_operands.back());
    _operands.pop_back();
    return last;
  }

  void Resolve() {
    const CriteriaOperator operation = _operators.back();
    _operators.pop_back();
    if (IsUnary(operation)) {
      if (_operands.empty()) throw MalformedCriteriaException("unary operator requires at least one operand");
      return Push({Reduce(operation, Pop())});
    }
    if (_operands.size() < 2)
      throw MalformedCriteriaException("binary operator requires at least two operands");
    // The right operand was pushed last, so it has to be popped first.
    const CriteriaOperand right = Pop(), left = Pop();
    Push({json::Value(Holds(operation, left, right)), true});
  }

  json::Value Reduce(CriteriaOperator operation, const CriteriaOperand& operand) const {
    // Indexed by the operator's value, so it has to follow the first three of the enum.
    constexpr const char* kNames[] = {"Length", "Max", "Min"};
    if (!operand.IsList())
      throw MalformedCriteriaException(kNames[size_t(operation)] +
                                       std::string("operator requires an list operand"));
    const json::Value& list = *operand.value;
    if (operation == Length) return double(list.Size());
    // Max and Min of an empty list are null. Max prefers any other value to a null item, since
    // everything else is greater than null.
    json::Value best = list.Size() ? list[0] : json::Value();
    for (const json::Value& item : list.Items())
      if (operation == Max ? IsGreater(item, best) : IsLess(item, best)) best = item;
    return best;
  }

  bool Holds(CriteriaOperator operation, const CriteriaOperand& left, const CriteriaOperand& right) const {
    if (operation == Contains || operation == DoesNotContains) {
      if (!left.IsList()) throw MalformedCriteriaException("left operand should be a list");
      const json::Value& wanted = right.Field("right");
      // A null equals nothing, not even another null, so looking for an empty value finds nothing,
      // and DoesNotContains then holds. Each item of another type than `wanted` is reported.
      const bool contains = std::ranges::any_of(
          left.value->Items(), [&](const json::Value& item) { return AreEqual(item, wanted); });
      return contains == (operation == Contains);
    }
    const json::Value &a = left.Field("left"), &b = right.Field("right");
    switch (operation) {
      case GreaterThan: return IsGreater(a, b);
      case LessThan: return IsLess(a, b);
      case GreaterThanOrEqual: return AreEqual(a, b) || IsGreater(a, b);
      case LessThanOrEqual: return AreEqual(a, b) || IsLess(a, b);
      case Equal: return AreEqual(a, b);
      // Only NotEqual gets here. It also holds for values that can't be compared, such as a text
      // and a number, or two empty ones.
      default: return !AreEqual(a, b);
    }
  }

  bool IsGreater(const json::Value& left, const json::Value& right) const {
    return Compare(left, right, ">") == std::partial_ordering::greater;
  }
  bool IsLess(const json::Value& left, const json::Value& right) const {
    return Compare(left, right, "<") == std::partial_ordering::less;
  }
  bool AreEqual(const json::Value& left, const json::Value& right) const {
    return Compare(left, right, "==") == std::partial_ordering::equivalent;
  }

  // Every value is greater than an empty one, but an empty value isn't less than anything.
  std::partial_ordering Compare(const json::Value& left, const json::Value& right, const char* symbol) const {
    if (left.IsNull()) return std::partial_ordering::unordered;
    if (right.IsNull()) return std::partial_ordering::greater;
    if (left.GetKind() == right.GetKind()) {
      if (left.IsText()) return CompareByAlphabet(left.Text(), right.Text());
      if (left.IsBool()) return left.Bool() <=> right.Bool();
      return left.Real() <=> right.Real();
    }
    const auto typeOf = [](const json::Value& value) {
      return value.IsText() ? "System.String" : value.IsBool() ? "System.Boolean" : "System.Double";
    };
    // GreaterThanOrEqual and LessThanOrEqual compare twice, so a mismatch is sent twice for them,
    // first with "==".
    _events.SendProblem("ra:operation-type-mismatch", {{"operator", symbol},
                                                       {"left_field_type", typeOf(left)},
                                                       {"left_field_value", json::ToText(left)},
                                                       {"right_field_type", typeOf(right)},
                                                       {"right_field_value", json::ToText(right)}});
    return std::partial_ordering::unordered;
  }

  const RulesEvents& _events;
  std::vector<CriteriaOperator> _operators;
  std::vector<CriteriaOperand> _operands;
};

}  // namespace

bool CriteriaCalculator::Calculate(const TriggerEvent& event,
                                   const std::vector<std::string>& operation) const {
  CriteriaStacks stacks(_events);
  for (const std::string& word : operation) {
    // A single "$" is a value. Any longer word that begins with "$" is looked up as an operator
    // and throws if it isn't a known one.
    if (word.size() < 2 || word[0] != '$') {
      stacks.Push(CriteriaOperand{_fields.Fetch(word, event)});
      continue;
    }
    const auto& operators = ApiConfig::Criteria::Operators;
    const auto known = std::ranges::find(operators, word);
    if (known == std::end(operators)) throw MalformedCriteriaException("unknown operator: " + word);
    stacks.Push(CriteriaOperator(known - std::begin(operators)));
  }
  return stacks.Finish();
}

}  // namespace platform
