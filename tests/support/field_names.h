#pragma once

// From here on, asking a Value for a field whose name nobody writes is a fault that names it:
// mail["fromNmae"] would read as nothing for ever. Known are the names that stand in the sources other than
// where they are read, in tables, layouts and answer files.
void watchFieldNames();
