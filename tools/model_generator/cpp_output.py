"""Writes the data model's C++ sources from a catalogue."""
import re

from catalogue import Record

BANNER = "// Generated from the component catalogue."
MESSAGES = "match/netcode/messages"


def snake(name):
    name = re.sub(r"([a-z0-9])([A-Z])", r"\1_\2", name)
    return re.sub(r"([A-Z]+)([A-Z][a-z])", r"\1_\2", name).lower()


def wrapped(line, width=110):
    """Yields a declaration, call or comment in lines of at most `width` characters, if it can be broken."""
    indent = len(line) - len(line.lstrip())
    comment = line.lstrip().startswith("//")
    while len(line) > width:
        comma = line.rfind(" " if comment else ", ", indent + 4, width)
        end = comma + (0 if comment else 1) if comma >= 0 else line.rfind("(", indent + 4, width) + 1
        end = end or line.find(", ") + 1
        if end == 0:
            break
        yield line[:end]
        line = " " * (indent if comment else indent + 4) + ("// " if comment else "") + line[end:].lstrip()
    yield line


def lower_first(name):
    return name[0].lower() + name[1:]


class CppOutput:
    """Collects generated files in `files`, a map from path to text."""

    def __init__(self, folder, namespace):
        self.folder = folder
        self.namespace = namespace
        self.files = {}

    def write(self, name, includes, declared, body):
        """Adds a file. Headers of the model's own folder are given without quotes, forward declarations as
        (namespace, declaration)."""
        lines = [BANNER, "#pragma once", ""] if name.endswith(".h") else [BANNER, ""]
        includes = {i if i[0] in '"<' else f'"{self.folder}/{i}"' for i in includes}
        lines += [f"#include {i}" for i in sorted(includes)] + [""] if includes else []
        namespaces = {}
        for namespace, declaration in declared:
            namespaces.setdefault(namespace, set()).add(declaration + ";")
        own = namespaces.pop(self.namespace, None)
        for namespace, declarations in sorted(namespaces.items()):
            lines += [f"namespace {namespace} {{", *sorted(declarations), "}"]
        lines += [""] if namespaces else []
        lines += [f"namespace {self.namespace} {{", ""]
        lines += [*sorted(own), ""] if own else []
        lines += [part for line in body for part in wrapped(line)]
        lines += ["", f"}}  // namespace {self.namespace}", ""]
        self.files[f"{self.folder}/{name}"] = "\n".join(lines)

class ModelOutput(CppOutput):
    """Generates the files of one data model."""

    def __init__(self, catalogue, folder, namespace):
        super().__init__(folder, namespace)
        self.catalogue = catalogue
        self.contexts = list(catalogue.contexts.values())
        self.components = list(catalogue.components.values())
        self.shared = [c for c in self.components if len(c.slots) > 1]
        for record in catalogue.records.values():
            self.write_struct(record)
        for component in self.components:
            if not component.is_flag and "hand" not in component.options:
                self.write_struct(component)
        for context in self.contexts:
            self.write_lookup(context)
            self.write_matcher(context)
            self.write_entity(context)
            self.write_context(context)
            self.write_saved_components(context)
        if self.shared:
            self.write_shared_entities()
        for source in sorted({c.source for c in self.components}):
            self.write_accessors(source, [c for c in self.components if c.source == source and not c.is_flag])

    # Helpers

    def named(self, components):
        """Returns the forward declarations that the accessors of these components need."""
        fields = {declaration for c in components for f in c.own_fields for declaration in f.type.named}
        structs = {c.struct for c in components if not c.is_flag} | {b.struct for c in components for b in c.bases}
        return fields | {(self.namespace, f"struct {struct}") for struct in structs}

    @staticmethod
    def parameters(component):
        def passed(part):
            if isinstance(part, Record):
                return f"const {part.struct}&"
            return part.type.cpp if part.type.scalar else f"const {part.type.cpp}&"
        return ", ".join(f"{passed(part)} {part.parameter}" for part in component.parts)

    @staticmethod
    def arguments(component):
        return ", ".join(part.parameter for part in component.parts)

    def header_of(self, component):
        return f"components/{snake(component.struct)}.h"

    # Components

    def write_struct(self, record):
        headers = {h for f in record.own_fields for h in f.type.headers} | {self.header_of(b) for b in record.bases}
        declared = {d for f in record.own_fields for d in f.type.pointed}
        bases = [base.struct for base in record.bases]
        if record.writes_itself and not record.message_base:
            headers.add(f'"{MESSAGES}/gameplay_message.h"')
            bases.insert(0, "IGameplayMessage")
        derives = f" : {', '.join(bases)}" if bases else ""
        body = [f"// {record.comment}"] if record.comment else []
        body += [f"struct {record.struct}{derives} {{", *self.members(record), "};"]
        self.write(self.header_of(record), headers, declared, body)

    def members(self, record):
        for field in record.own_fields:
            initial = f" = {field.initial}" if field.initial and field.initial != "{}" else field.initial
            yield f"  {field.type.cpp} {field.name}{initial};"
        if "text" in record.options:
            yield "\n  std::string ToString() const;"
        if record.message_base:
            yield f"  using {record.message_base.struct}::{record.message_base.struct};"
        elif record.writes_itself:
            explicit = "explicit " if len(record.parts) == 1 else ""
            yield f"\n  {record.struct}() = default;"
            yield f"  {explicit}{record.struct}({self.parameters(record)});"
        if record.writes_itself:
            yield "  void Serialize(INetworkWriter& writer) const override;"
            yield "  void Deserialize(INetworkReader& reader) override;"

    # Contexts

    def write_lookup(self, context):
        name = f"{context.name}ComponentsLookup"
        total = len(context.table)
        body = [
            f"// The number of each component in the {context.name} context. Snapshots and stored files rely on them.",
            f"struct {name} {{",
            "  enum : uint16_t {",
            *(f"    {c.name} = {context.index(c)}," for c in context.components),
            "  };",
            f"  static constexpr int32_t TotalComponents = {total};",
            "  static const std::array<std::string_view, TotalComponents> componentNames;",
            "};",
        ]
        self.write(f"{snake(name)}.h", [], [], body)

    def write_matcher(self, context):
        entity = f"{context.name}Entity"
        body = [
            f"// {context.name}Matcher::AllOf({context.components[0].name}, ...).NoneOf(...)",
            f"class {context.name}Matcher : public ecs::Matcher<{entity}> {{",
            f"  using Holding = ecs::Holding<{entity}>;",
            "",
            " public:",
            *(f"  static constexpr Holding {c.name}{{{context.index(c)}}};" for c in context.components),
            "};",
        ]
        self.write(f"{snake(context.name)}_matcher.h", ['"match/ecs/matcher.h"'],
                   [(self.namespace, f"class {entity}")], body)

    def write_entity(self, context):
        lookup = f"{context.name}ComponentsLookup"
        body = [
            f"class {context.name}Entity final : public ecs::EntityWithSlots<{len(context.slots)}> {{",
            " public:",
            f"  using Lookup = {lookup};",
            "  static std::span<const ecs::SavedComponent* const> SavedComponents();  // null for one that isn't saved",
        ]
        for component in context.components:
            index = context.index(component)
            name, accessor, struct = component.name, component.accessor, component.struct
            body.append("")
            if component.is_flag:
                body += [
                    f"  bool is{name}() const {{ return Has({index}); }}",
                    f"  void is{name}(bool value) {{ SetFlag({index}, value); }}",
                ]
                continue
            parameters = self.parameters(component)
            body += [
                f"  {struct}& {accessor}() const {{ return *static_cast<{struct}*>(Present({context.slot(component)})); }}",
                f"  bool has{name}() const {{ return Has({index}); }}",
                f"  void Add{name}({parameters});",
                f"  void Replace{name}({parameters});",
                f"  void Remove{name}() {{ RemoveComponent({index}); }}",
            ]
        body.append("};")
        self.write(f"{snake(context.name)}_entity.h", ['"match/ecs/entity.h"', f"{snake(lookup)}.h"],
                   self.named(context.components) | {("ecs", "struct SavedComponent")}, body)

    def write_context(self, context):
        entity, name = f"{context.name}Entity", f"{context.name}Context"
        declared = [f"class {name} final : public ecs::ContextOf<{entity}> {{", " public:", f"  {name}();"]
        defined = self.context_tables(context)
        headers = set()
        for component in context.components:
            if "unique" in component.options:
                self.add_unique(context, component, declared, defined)
        for component in context.components:
            if context.letter in component.keys:
                headers.add(self.header_of(component))
                self.add_index(context, component, declared, defined)
        declared.append("};")
        file = snake(name)
        self.write(f"{file}.h", ['"match/ecs/context.h"', f"{snake(entity)}.h"], [], declared)
        self.write(f"{file}.cpp", [f"{file}.h", *headers], [], defined)

    def context_tables(self, context):
        names = [f'    "{c.name if c else ""}",' for c in context.table]
        slots = [str(-1 if not c or c.is_flag else context.slot(c)) for c in context.table]
        lookup, entity = f"{context.name}ComponentsLookup", f"{context.name}Entity"
        return [
            f"const std::array<std::string_view, {lookup}::TotalComponents> {lookup}::componentNames = {{",
            *names,
            "};",
            "",
            "static constexpr int16_t kSlots[] = {",
            *("    " + ", ".join(slots[i:i + 20]) + "," for i in range(0, len(slots), 20)),
            "};",
            "",
            f"static const ecs::ContextKind kKind = {{\"{context.name}\", {lookup}::componentNames, kSlots,",
            f"                                      ecs::kInstanceType<{entity}>}};",
            "",
            f"{context.name}Context::{context.name}Context() : ContextOf(kKind) {{}}",
        ]

    def add_unique(self, context, component, declared, defined):
        entity, name = f"{context.name}Entity", component.name
        owner, holder = f"{context.name}Context", f"{lower_first(name)}Entity"
        index = context.index(component)
        declared += [
            "",
            f"  // {name}: one entity at most.",
            f"  {entity}* {holder}() {{ return static_cast<{entity}*>(EntitiesHolding({index}).Single()); }}",
        ]
        if component.is_flag:
            declared += [f"  bool is{name}() {{ return {holder}() != nullptr; }}", f"  void is{name}(bool value);"]
            defined += [
                "",
                f"void {owner}::is{name}(bool value) {{",
                f"  if (value == is{name}()) return;",
                f"  if (value) {{\n    CreateEntity().is{name}(true);\n  }} else {{\n    {holder}()->Destroy();\n  }}",
                "}",
            ]
            return
        parameters, arguments = self.parameters(component), self.arguments(component)
        declared += [
            f"  {component.struct}& {component.accessor}() {{",
            f"    return static_cast<{entity}&>(UniqueEntity({index})).{component.accessor}();",
            "  }",
            f"  bool has{name}() {{ return {holder}() != nullptr; }}",
            f"  {entity}& Set{name}({parameters});",
            f"  void Replace{name}({parameters});",
            f"  void Remove{name}() {{ UniqueEntity({index}).Destroy(); }}",
        ]
        defined += [
            "",
            f"{entity}& {owner}::Set{name}({parameters}) {{",
            f"  if (has{name}()) FailUniqueTaken({index});",
            f"  {entity}& entity = CreateEntity();",
            f"  entity.Add{name}({arguments});",
            "  return entity;",
            "}",
            "",
            f"void {owner}::Replace{name}({parameters}) {{",
            f"  if ({entity}* entity = {holder}()) {{",
            f"    entity->Replace{name}({arguments});",
            "  } else {",
            f"    Set{name}({arguments});",
            "  }",
            "}",
        ]

    def add_index(self, context, component, declared, defined):
        key = component.keys[context.letter]
        group, parameter = f"ecs::Group<{context.name}Entity>", lower_first(key.name)
        signature = f"GetEntitiesWith{component.name}({key.type.cpp} {parameter})"
        read = f"static_cast<const {component.struct}*>(component)->{key.name}"
        declared += ["", f"  {group} {signature};"]
        defined += [
            "",
            f"{group} {context.name}Context::{signature} {{",
            f"  const auto key = [](const void* component) {{ return int32_t({read}); }};",
            f"  return {group}(EntitiesWithKey({context.index(component)}, key, int32_t({parameter})));",
            "}",
        ]

    # Components that several contexts hold

    def write_shared_entities(self):
        body = []
        for component in self.shared:
            name, parameters = component.name, self.parameters(component)
            body += [
                f"class I{name}Entity : public ecs::ComponentView {{",
                " public:",
                "  template <class E>",
                f"    requires(E::Lookup::{name} >= 0)",
                f"  I{name}Entity(E& entity) : ComponentView(entity, E::Lookup::{name}) {{}}",
                "",
            ]
            if component.is_flag:
                body += [
                    f"  bool is{name}() const {{ return Has(); }}",
                    f"  void is{name}(bool value) const {{ SetFlag(value); }}",
                ]
            else:
                body += [
                    f"  {component.struct}& {component.accessor}() const {{ return *static_cast<{component.struct}*>(Present()); }}",
                    f"  bool has{name}() const {{ return Has(); }}",
                    f"  void Add{name}({parameters}) const;",
                    f"  void Replace{name}({parameters}) const;",
                    f"  void Remove{name}() const {{ Remove(); }}",
                ]
            body += ["};", ""]
        self.write("shared_entities.h", ['"match/ecs/component_view.h"'], self.named(self.shared), body[:-1])

    # The accessors that fill components

    def write_accessors(self, source, components):
        if not components:
            return
        letters = {letter for c in components for letter in c.slots}
        includes = {'"match/ecs/pending_component.h"', '"match/ecs/saved_component.h"'} | {self.header_of(c) for c in components}
        includes |= {f"{snake(c.name)}_entity.h" for c in self.contexts if c.letter in letters}
        if any(c in self.shared for c in components):
            includes.add("shared_entities.h")
        if any(c.writes_itself for c in components):
            includes |= {f'"{MESSAGES}/network_reader.h"', f'"{MESSAGES}/network_writer.h"'}
        if any("text" in c.options for c in components):
            includes.add('"engine/core/format.h"')
        body = []
        for component in components:
            body += [f"// {component.name}", ""] + self.message_methods(component) + self.fill(component)
            body += self.text(component)
            body += self.saved(component)
            for context in self.contexts:
                if context.letter in component.slots:
                    self.add_accessors(body, component, f"{context.name}Entity", "",
                                       f"*this, {context.index(component)}")
            if component in self.shared:
                self.add_accessors(body, component, f"I{component.name}Entity", " const", "Entity(), Component()")
        self.write(f"{source}_accessors.cpp", includes, [], body[:-1])

    def fill(self, component):
        lines = [f"static void Fill({component.struct}& component, {self.parameters(component)}) {{"]
        for part in component.parts:
            if isinstance(part, Record):
                lines.append(f"  static_cast<{part.struct}&>(component) = {part.parameter};")
            elif part.by_setter:
                lines.append(f"  component.Set{part.name[0].upper() + part.name[1:]}({part.parameter});")
            else:
                lines.append(f"  component.{part.name} = {part.parameter};")
        return lines + ["}", ""]

    def add_accessors(self, body, component, owner, suffix, target):
        struct, arguments = component.struct, self.arguments(component)
        for operation in ("Add", "Replace"):
            body += [
                f"void {owner}::{operation}{component.name}({self.parameters(component)}){suffix} {{",
                f"  ecs::PendingComponent<{struct}> spare({target});",
                f"  Fill(*spare, {arguments});",
                f"  spare.{operation}();",
                "}",
                "",
            ]

    # Components as texts, for people

    def text(self, component):
        if "text" not in component.options:
            return []
        texts = [f"{f.name}: {{{i}}}" for i, f in enumerate(component.fields)]
        values = (f"core::ToString({f.name})" if f.type.cpp == "core::Vector3" else f.name for f in component.fields)
        return [
            f"std::string {component.struct}::ToString() const {{",
            "  return core::FormatPositional(",
            *(f'      "{text}, "' for text in texts[:-1]),
            f'      "{texts[-1]}",',
            f"      {{{', '.join(values)}}});",
            "}",
            "",
        ]

    # Components as texts, for tools

    def saved(self, component):
        if not component.is_plain:
            return []
        visits = []
        for field in component.fields:
            if field.by_setter:
                visits += [f"  auto {field.parameter} = component.{field.name}();",
                           f"  fields.Field(\"{field.name}\", {field.parameter});",
                           f"  component.Set{field.name[0].upper() + field.name[1:]}({field.parameter});"]
            else:
                visits.append(f"  fields.Field(\"{field.name}\", component.{field.name});")
        return [
            f"static void Visit({component.struct}& component, ecs::SavedFields& fields) {{", *visits, "}",
            f"extern const ecs::SavedComponent kSaved{component.name} = ecs::SavedAs<{component.struct}, Visit>;",
            "",
        ]

    def write_saved_components(self, context):
        """Writes the list to a separate source, so that only tools link it."""
        plain = [c for c in context.components if c.is_plain and not c.is_flag]
        entries = ["&ecs::kSavedFlag" if c and c.is_flag else f"&kSaved{c.name}" if c in plain else "nullptr"
                   for c in context.table]
        declared = [(self.namespace, f"extern const ecs::SavedComponent kSaved{c.name}") for c in plain]
        body = [
            f"std::span<const ecs::SavedComponent* const> {context.name}Entity::SavedComponents() {{",
            "  static constexpr const ecs::SavedComponent* components[] = {",
            *(f"      {entry}," for entry in entries),
            "  };",
            "  return components;",
            "}",
        ]
        name = snake(context.name)
        self.write(f"{name}_saved_components.cpp", ['"match/ecs/saved_component.h"', f"{name}_entity.h"], declared, body)

    # Message bodies

    def message_methods(self, component):
        if not component.writes_itself:
            return []
        packed = "wire" in component.options
        lines = []
        if not component.message_base:
            initial = [f"{b.struct}({b.parameter})" for b in component.bases]
            initial += [f"{f.name}({f.parameter})" for f in component.own_fields]
            lines += [f"{component.struct}::{component.struct}({self.parameters(component)})",
                      f"    : {', '.join(initial)} {{}}", ""]
        lines += [f"void {component.struct}::Serialize(INetworkWriter& writer) const {{"]
        for field in component.fields:
            lines += self.write_field(field.name, field.type.wire, packed)
        lines += ["}", "", f"void {component.struct}::Deserialize(INetworkReader& reader) {{"]
        for field in component.fields:
            lines += self.read_field(field, packed)
        return lines + ["}", ""]

    def write_field(self, name, wire, packed):
        kind, _, element = wire.partition(" ")
        if kind == "list":
            inner = self.write_field("element", element, packed)[0].strip()
            return [f"  writer.Write(static_cast<int16_t>({name}.size()));",
                    f"  for (const auto& element : {name}) {inner}"]
        if kind == "int" and packed:
            return [f"  writer.WritePackedUInt32(static_cast<uint32_t>({name}));"]
        if kind == "enum":
            return [f"  writer.Write(static_cast<int32_t>({name}));"]
        return [f"  writer.Write({name});"]

    def read_field(self, field, packed):
        kind, _, element = field.type.wire.partition(" ")
        if kind == "list":
            inner = self.read_value(element, packed, "auto")
            return [f"  {field.name}.resize(reader.ReadUInt16());",
                    f"  for (auto& element : {field.name}) element = {inner};"]
        return [f"  {field.name} = {self.read_value(kind, packed, field.type.cpp)};"]

    @staticmethod
    def read_value(kind, packed, cpp):
        if kind == "int":
            return "static_cast<int32_t>(reader.ReadPackedUInt32())" if packed else "reader.ReadInt32()"
        if kind == "enum":
            return f"static_cast<{cpp}>(reader.ReadInt32())"
        return f"reader.Read{kind}()"
