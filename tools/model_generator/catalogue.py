"""Reads a component catalogue (see README.md) into plain records."""
import re
from dataclasses import dataclass, field


class CatalogueError(Exception):
    pass


@dataclass(frozen=True)
class Type:
    """A C++ type that fields can have."""

    cpp: str
    initial: str = ""  # initial value of fields of this type
    scalar: bool = False  # passed by value
    wire: str = ""  # how a message reads it: "int", "enum", "Single" for ReadSingle(), ..., "list int"
    headers: frozenset = frozenset()  # headers that a struct with such a field includes
    pointed: frozenset = frozenset()  # what such a struct forward-declares, as (namespace, declaration)
    named: frozenset = frozenset()  # the same for functions that take such a value


@dataclass
class Field:
    name: str
    type: Type
    by_setter: bool
    initial: str

    @property
    def parameter(self):
        return "new" + self.name[0].upper() + self.name[1:]


@dataclass
class Record:
    """A struct that components derive from, because they share its fields."""

    name: str
    place: str  # file and line, for errors
    struct: str
    comment: str = ""
    parts: list = field(default_factory=list)  # fields of its own, and the records that it derives from
    options: set = field(default_factory=set)

    @property
    def own_fields(self):
        return [part for part in self.parts if isinstance(part, Field)]

    @property
    def bases(self):
        return [part for part in self.parts if isinstance(part, Record)]

    @property
    def fields(self):
        """All fields, inherited ones too, in the order of the catalogue."""
        return [f for part in self.parts for f in (part.fields if isinstance(part, Record) else [part])]

    @property
    def writes_itself(self):
        """True for a network message with a Serialize and Deserialize of its own."""
        return bool(self.options & {"wire", "wire32"})

    @property
    def message_base(self):
        """The base from which the struct inherits being a network message, or None."""
        return next((base for base in self.bases if base.writes_itself or base.message_base), None)

    @property
    def parameter(self):
        return "new" + self.name


@dataclass
class Component(Record):
    source: str = ""  # the catalogue file's name without its suffix
    slots: dict = field(default_factory=dict)  # context letter -> index
    keys: dict = field(default_factory=dict)  # context letter -> the field by which that context indexes entities

    @property
    def is_flag(self):
        return "flag" in self.options

    @property
    def is_plain(self):
        """True if all fields are numbers, texts, vectors and the like, so that tools can save the component."""
        return all(f.type in BUILT_IN.values() or f.type.wire == "enum" for f in self.fields)

    @property
    def accessor(self):
        name = self.name[0].lower() + self.name[1:]
        return name + "_" if name in CPP_KEYWORDS else name


@dataclass
class Context:
    letter: str
    name: str
    components: list = field(default_factory=list)  # in the order of their indices
    table: list = field(default_factory=list)  # by index, None where one is free

    def index(self, component):
        return component.slots[self.letter]

    def slot(self, component):
        """The position of a component with fields among the component instances of an entity."""
        return self.slots[component.name]

    def finish(self):
        self.slots = {c.name: i for i, c in enumerate(c for c in self.components if not c.is_flag)}


CPP_KEYWORDS = {"throw", "switch", "default", "continue", "break", "return", "new", "delete", "operator", "register"}
OPTIONS = {"flag", "unique", "hand", "wire", "wire32", "text", "unsent", "listed", "corrected"}

VECTOR, RECT, REF = '"engine/core/vector.h"', '"engine/core/rect.h"', '"engine/core/ref.h"'
BUILT_IN = {
    "int": Type("int32_t", "0", True, "int"),
    "byte": Type("uint8_t", "0", True),
    "short": Type("int16_t", "0", True, "Int16"),
    "long": Type("int64_t", "0", True, "Int64"),
    "float": Type("float", "0", True, "Single"),
    "double": Type("double", "0", True, "Double"),
    "bool": Type("bool", "false", True, "Boolean"),
    "string": Type("std::string", "", False, "String"),
    "vec2": Type("core::Vector2", headers=frozenset([VECTOR]), named=frozenset([("core", "struct Vector2")])),
    "vec3": Type("core::Vector3", wire="Vector3", headers=frozenset([VECTOR]),
                 named=frozenset([("core", "struct Vector3")])),
    "rect": Type("core::Rect", headers=frozenset([RECT]), named=frozenset([("core", "struct Rect")])),
}
TEMPLATES = {
    "list": "std::vector<{}>",
    "queue": "std::deque<{}>",
    "map": "std::map<{}>",
    "optional": "std::optional<{}>",
    "shared": "std::shared_ptr<{}>",
    "callback": "std::function<void({})>",
}


class Catalogue:
    def __init__(self, files):
        self.contexts = {}
        self.records = {}
        self.components = {}
        self.types = dict(BUILT_IN)
        indices = []
        records = []
        components = []
        for file in files:
            for number, text, comment in logical_lines(file.read_text()):
                place = f"{file}:{number}"
                word, _, rest = text.partition(" ")
                if word == "context":
                    letter, name = rest.split()
                    self.contexts[letter] = Context(letter, name)
                elif word == "type":
                    self.add_type(place, rest.split())
                elif word == "index":
                    indices.append((place, rest.split()))
                elif word == "record":
                    records.append((place, rest, comment))
                else:
                    components.append((place, file.stem, text, comment))
        for place, text, comment in records:
            name, _, items = text.partition(" ")
            self.records[name] = Record(name, place, name, comment)
            for item in split_items(items):
                self.records[name].parts += self.read_fields(place, item)
        for place, source, text, comment in components:
            self.add_component(place, source, text, comment)
        for place, words in indices:
            self.add_index(place, words)
        self.place_components()

    def add_type(self, place, words):
        qualified, kind, *header = words
        namespace, _, name = qualified.rpartition("::")
        declaration = frozenset([(namespace, f"class {name}")])
        kind, _, base = kind.partition(":")
        if kind == "enum":
            declaration = frozenset([(namespace, f"enum class {name} : {base or 'int32_t'}")])
            made = Type(qualified, "{}", True, "enum", pointed=declaration, named=declaration)
        elif kind == "value":
            if not header:
                raise CatalogueError(f"{place}: {qualified} is stored by value, so it needs its header")
            made = Type(qualified, "{}", headers=frozenset([f'"{header[0]}"']), named=declaration)
        elif kind in ("shared", "constant"):
            target = f"const {qualified}" if kind == "constant" else qualified
            made = Type(f"std::shared_ptr<{target}>", pointed=declaration, named=declaration)
        elif kind == "ref":
            made = Type(f"core::Ref<{qualified}>", headers=frozenset([REF]), pointed=declaration,
                        named=declaration | {("core", "template <class> class Ref")})
        else:
            raise CatalogueError(f"{place}: {kind} is no kind of type: enum, value, shared, constant or ref")
        if self.types.get(qualified, made) != made:
            raise CatalogueError(f"{place}: {qualified} is declared twice, and not alike")
        self.types[qualified] = made
        # A short name that two types share is ambiguous: fields must then name the namespace, too.
        self.types[name] = made if self.types.get(name, made) == made else None

    def add_component(self, place, source, text, comment):
        name, *words = text.split()
        slots = {}
        while words and re.fullmatch(r"[A-Z]\d+", words[0]):
            word = words.pop(0)
            if word[0] not in self.contexts:
                raise CatalogueError(f"{place}: {name} stands in an unknown context, {word[0]}")
            slots[word[0]] = int(word[1:])
        if not slots:
            raise CatalogueError(f"{place}: {name} stands in no context")
        if name in self.components:
            raise CatalogueError(f"{place}: {name} is declared twice, first at {self.components[name].place}")
        component = Component(name, place, name + "Component", comment, source=source, slots=slots)
        for item in split_items(" ".join(words)):
            if item in OPTIONS:
                component.options.add(item)
            elif item.startswith("class "):
                component.struct = item.split()[1]
            elif " " not in item:
                component.parts.append(self.find_record(place, item))
            else:
                component.parts += self.read_fields(place, item)
        if component.is_flag == bool(component.fields):
            raise CatalogueError(f"{place}: {name} needs either fields or the word flag")
        self.components[name] = component

    def find_record(self, place, name):
        record = self.records.get(name) or self.components.get(name)
        if not record or not record.fields:
            raise CatalogueError(f"{place}: {name} is neither a record nor a component with fields further up")
        return record

    def read_fields(self, place, item):
        text, names = split_type(item)
        made = self.read_type(place, text)
        for declarator in split_outside_brackets(names):
            match = re.fullmatch(r"(\w+)(!?)(?:\s*=\s*(.+))?", declarator.strip())
            if not match:
                raise CatalogueError(f"{place}: expected '<type> <Name>[!][ = <value>]', found '{item}'")
            yield Field(match[1], made, bool(match[2]), match[3] or made.initial)

    def read_type(self, place, text):
        name, _, arguments = text.partition("<")
        if not arguments:
            if self.types.get(name) is None:
                problem = "two types have this name, so give the namespace" if name in self.types else "unknown type"
                raise CatalogueError(f"{place}: {problem}: {name}")
            return self.types[name]
        if name not in TEMPLATES:
            raise CatalogueError(f"{place}: unknown type: {name}<...>")
        inner = [self.read_type(place, part.strip()) for part in split_outside_brackets(arguments[:-1]) if part]
        return Type(
            TEMPLATES[name].format(", ".join(part.cpp for part in inner)),
            wire=f"list {inner[0].wire}" if name == "list" and inner[0].wire else "",
            headers=frozenset().union(*(part.headers for part in inner)),
            pointed=frozenset().union(*(part.pointed for part in inner)),
            named=frozenset().union(*(part.named for part in inner)),
        )

    def add_index(self, place, words):
        name, _, key = words[0].partition(".")
        component = self.components.get(name)
        found = component and next((f for f in component.fields if f.name == key), None)
        if not found or not found.type.scalar:
            raise CatalogueError(f"{place}: {words[0]} is no number or enumeration of a component")
        for letter in words[1:]:
            if letter not in component.slots:
                raise CatalogueError(f"{place}: {name} doesn't stand in context {letter}")
            component.keys[letter] = found

    def place_components(self):
        for context in self.contexts.values():
            held = sorted((c for c in self.components.values() if context.letter in c.slots), key=context.index)
            context.table = [None] * (context.index(held[-1]) + 1 if held else 0)
            for component in held:
                index = context.index(component)
                if context.table[index]:
                    raise CatalogueError(f"{component.place}: {component.name} is {context.letter}{index}, "
                                         f"as {context.table[index].name} at {context.table[index].place}; "
                                         f"{context.letter}{len(context.table)} is free")
                context.table[index] = component
            context.components = held
            context.finish()


def logical_lines(text):
    """Yields (line number, text, comment): an indented line continues the last one."""
    current = None
    for number, line in enumerate(text.splitlines(), 1):
        code, _, comment = line.partition("#")
        indented, code, comment = line[:1].isspace(), code.strip(), comment.strip()
        if indented and current:
            current[1] = f"{current[1]} {code}".strip()
            current[2] = f"{current[2]} {comment}".strip()
            continue
        if current:
            yield current
        current = [number, code, comment] if code else None
    if current:
        yield current


def split_items(text):
    return filter(None, map(str.strip, text.split(";")))


def split_type(text):
    """'map<string, float> A, B' -> ('map<string, float>', 'A, B')"""
    depth = 0
    for place, letter in enumerate(text):
        depth += {"<": 1, ">": -1}.get(letter, 0)
        if letter == " " and depth == 0:
            return text[:place], text[place + 1:]
    return text, ""


def split_outside_brackets(text):
    parts, depth = [""], 0
    for letter in text:
        depth += {"<": 1, "(": 1, "{": 1, ">": -1, ")": -1, "}": -1}.get(letter, 0)
        if letter == "," and depth == 0:
            parts.append("")
        else:
            parts[-1] += letter
    return parts
