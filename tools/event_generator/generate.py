#!/usr/bin/env python3
"""Generates plain structs from the schemas of analytics events.

generate.py <folder of schemas> <root of their imports> <output folder>

Prints the sources to compile. Unchanged files keep their time stamps, so that they aren't compiled again."""
import pathlib
import subprocess
import sys
import tempfile

from google.protobuf import descriptor_pb2

FIELD = descriptor_pb2.FieldDescriptorProto
TEXTS = {FIELD.TYPE_STRING: ("std::string", "Text"), FIELD.TYPE_BYTES: ("std::string", "Bytes")}
INTEGERS = {
    FIELD.TYPE_INT32: ("int32_t", "Int32"),
    FIELD.TYPE_INT64: ("int64_t", "Int64"),
    FIELD.TYPE_UINT32: ("uint32_t", "UInt32"),
    FIELD.TYPE_UINT64: ("uint64_t", "UInt64"),
    FIELD.TYPE_SINT32: ("int32_t", "Int32", "ZigZag"),
    FIELD.TYPE_SINT64: ("int64_t", "Int64", "ZigZag"),
    FIELD.TYPE_FIXED32: ("uint32_t", "UInt32", "Fixed"),
    FIELD.TYPE_FIXED64: ("uint64_t", "UInt64", "Fixed"),
    FIELD.TYPE_SFIXED32: ("int32_t", "Int32", "Fixed"),
    FIELD.TYPE_SFIXED64: ("int64_t", "Int64", "Fixed"),
}
SCALARS = TEXTS | INTEGERS | {
    FIELD.TYPE_DOUBLE: ("double", "Double"),
    FIELD.TYPE_FLOAT: ("float", "Float"),
    FIELD.TYPE_BOOL: ("bool", "Bool"),
}
STRUCT, TIMESTAMP = ".google.protobuf.Struct", ".google.protobuf.Timestamp"


class SchemaError(Exception):
    pass


def descriptors(folder, root):
    files = sorted(str(path.relative_to(root)) for path in folder.rglob("*.proto"))
    with tempfile.NamedTemporaryFile() as output:
        subprocess.run(["protoc", f"-I{root}", f"--descriptor_set_out={output.name}", *files], check=True)
        return descriptor_pb2.FileDescriptorSet.FromString(output.read()).file


def short(name):
    return name.rsplit(".", 1)[-1]


def base_name(file):
    return pathlib.PurePath(file.name).stem


def scalar(field):
    """Returns the C++ type of a scalar, its kind, and its encoding if there are several for that type."""
    name, kind, *coding = SCALARS[field.type]
    return name, kind, f", .coding = Field::Coding::{coding[0]}" if coding else ""


def describe(field, message, file, map_entries):
    """Returns the C++ type of a field, its kind and shape, and further initializers for its row in the field
    table."""
    where = f"{file.name}: {message.name}.{field.name}"
    if field.HasField("oneof_index"):
        raise SchemaError(f"{where}: neither oneof nor optional, an unset field is one with its default")
    repeated = field.label == FIELD.LABEL_REPEATED
    if repeated and field.type_name in map_entries:
        key, value = map_entries[field.type_name].field
        if key.type != FIELD.TYPE_STRING or value.type not in SCALARS:
            raise SchemaError(f"{where}: maps lead from string to texts, bytes, numbers or bool")
        name, kind, more = scalar(value)
        return f"core::OrderedMap<std::string, {name}>", kind, "Map", more
    if field.type_name == STRUCT and not repeated:
        return "json::Value", "Struct", "Single", ""
    if field.type_name == TIMESTAMP or (field.type == FIELD.TYPE_MESSAGE and field.type_name.startswith(".catalog.")):
        name = short(field.type_name)
        container = f"std::vector<{name}>" if repeated else f"std::optional<{name}>"
        return container, "Message", "List" if repeated else "Single", f", .message = &{name}::kType"
    if field.type == FIELD.TYPE_ENUM and not repeated:
        name = short(field.type_name)
        return name, "Enum", "Single", f", .names = NamesOf<{name}>"
    if field.type in SCALARS and (not repeated or field.type in TEXTS | INTEGERS):
        name, kind, more = scalar(field)
        return (f"std::vector<{name}>", kind, "List", more) if repeated else (name, kind, "Single", more)
    raise SchemaError(f"{where}: events don't travel with fields of this type")


def generate(file):
    """Returns the header and the field tables of one schema."""
    header = ['#pragma once\n\n#include "analytics/catalog/message.h"\n']
    imports = [f for f in file.dependency if not f.startswith("google/")]
    header += [f'#include "analytics/catalog/{pathlib.PurePath(name).stem}.h"\n' for name in imports]
    header.append("\nnamespace catalog {\n")
    table = ""
    for enum in file.enum_type:
        if [value.number for value in enum.value] != list(range(len(enum.value))):
            raise SchemaError(f"{file.name}: {enum.name} is numbered from 0, without gaps")
        header.append(f"\nENUM({enum.name}, int32_t, {', '.join(value.name for value in enum.value)})\n")
    for message in file.message_type:
        map_entries = {f".{file.package}.{message.name}.{entry.name}": entry for entry in message.nested_type}
        numbers = [field.number for field in message.field]
        reserved = [number for gap in message.reserved_range for number in range(gap.start, gap.end)]
        if numbers != sorted(numbers) or sorted(numbers + reserved) != list(range(1, len(numbers + reserved) + 1)):
            raise SchemaError(f"{file.name}: the fields of {message.name} are numbered from 1, without gaps "
                              "that aren't reserved")
        members, rows = "", ""
        for field in message.field:
            cpp, kind, shape, more = describe(field, message, file, map_entries)
            start = "" if cpp.startswith(("std::", "core::", "json::")) else "{}"
            members += f"  {cpp} {field.name}{start};\n"
            rows += (f'    {{.name = "{field.name}", .number = {field.number}, .kind = Field::Kind::{kind}, '
                     f".shape = Field::Shape::{shape}, .offset = offsetof({message.name}, {field.name}){more}}},\n")
        header.append(f"\nstruct {message.name} {{\n{members}  std::string unknown_fields;\n"
                      f"  static const Type kType;\n}};\n")
        table += (f"\nstatic const Field k{message.name}Fields[] = {{\n{rows}}};\n"
                  f'const Type {message.name}::kType{{"{message.name}", "{file.package}.{message.name}", '
                  f"k{message.name}Fields,\n    offsetof({message.name}, unknown_fields), "
                  f"HolderOf<{message.name}>}};\n")
    header.append("\n}  // namespace catalog\n")
    return "".join(header), table


def main():
    if len(sys.argv) != 4:
        sys.exit(__doc__)
    folder, root, output = map(pathlib.Path, sys.argv[1:])
    files, tables = {}, ""
    try:
        for file in descriptors(folder, root):
            name = f"analytics/catalog/{base_name(file)}.h"
            if name in files:
                raise SchemaError(f"{file.name}: another schema has this file name")
            files[name], table = generate(file)
            tables += table
    except SchemaError as error:
        sys.exit(str(error))
    includes = "".join(f'#include "{name}"\n' for name in sorted(files))
    files["tables.cpp"] = (f"{includes}\n#pragma GCC diagnostic ignored \"-Winvalid-offsetof\"\n\n"
                           f"namespace catalog {{\n{tables}\n}}  // namespace catalog\n")
    for path in output.rglob("*.h"):
        if str(path.relative_to(output)) not in files:
            path.unlink()
    for name, text in files.items():
        path = output / name
        if not path.exists() or path.read_text() != text:
            path.parent.mkdir(parents=True, exist_ok=True)
            path.write_text(text)
    print(output / "tables.cpp", end="")


if __name__ == "__main__":
    main()
