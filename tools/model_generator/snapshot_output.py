"""Writes the C++ code that puts components into snapshots and reads them back."""
from catalogue import CatalogueError
from cpp_output import CppOutput, snake

SHARED = {"G", "H", "R"}  # client and server share the components that are in all of these contexts
SENDABLE = {"int32_t", "float", "bool", "std::string", "core::Vector2", "core::Vector3", "core::Rect"}


class SnapshotOutput(CppOutput):
    """Generates SyncRows(), which match/serializer/sync_row.h declares."""

    def __init__(self, catalogue, folder, namespace):
        super().__init__(folder, namespace)
        shared = []
        for component in catalogue.components.values():
            if SHARED <= component.slots.keys() and "unsent" not in component.options:
                shared.append(component)
            elif component.options & {"listed", "corrected"}:
                raise CatalogueError(f"{component.place}: {component.name} doesn't travel in snapshots")
        shared.sort(key=lambda c: c.slots["R"])
        with_fields = [c for c in shared if not c.is_flag]
        self.write("sync_rows.cpp", ["sync_row.h", *(self.header_of(c) for c in with_fields)], [], [
            *(line for c in with_fields for line in self.functions(c)),
            "std::span<const SyncRow> SyncRows() {",
            "  static constexpr SyncRow rows[] = {",
            *(f"      {{{', '.join(self.row(c))}}}," for c in shared),
            "  };",
            "  return rows;",
            "}",
        ])

    @staticmethod
    def header_of(component):
        return f'"match/model/components/{snake(component.struct)}.h"'

    @staticmethod
    def functions(component):
        """Only declares what special_components.cpp defines, so that the linker reports what is missing there."""
        struct = component.struct
        if "corrected" in component.options:
            yield f"void Corrected({struct}& now, const {struct}& before, ecs::Entity& entity);"
        if "listed" in component.options:
            yield from (f"void VisitFields({struct}& c, SnapshotFields& f);", "")
            return
        for field in component.fields:
            if field.by_setter or field.type.cpp not in SENDABLE and field.type.wire != "enum":
                raise CatalogueError(f"{component.place}: snapshots can't hold {component.name}.{field.name} as it is: "
                                     "the component must be 'listed' or 'unsent'")
        fields = ", ".join(f"c.{field.name}" for field in component.fields)
        yield from (f"void VisitFields({struct}& c, SnapshotFields& f) {{", f"  f({fields});", "}", "")

    @staticmethod
    def row(component):
        yield f'"{component.name}"'
        yield from (str(component.slots[letter]) for letter in "RGH")
        if not component.is_flag:
            yield from (f"VisitAs<{component.struct}>", f"ReadAs<{component.struct}>")
        if "corrected" in component.options:
            yield f"TakeOverAs<{component.struct}>"
