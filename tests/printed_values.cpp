/*
 * Compiles the printers that the header declares extern.
 */
#include "printed_values.h"

#define PRINTED_HERE(T) template std::string testing::PrintToString<T>(T const&);
PRINTED_VALUES(PRINTED_HERE)
