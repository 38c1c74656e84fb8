#include "tools/pack/Converter.h"
#include "tools/pack/Tables.h"

const std::vector<ConverterEntry>& Converters() {
    static const std::vector<ConverterEntry> converters = {
        {".table.json", ConvertTable},
    };
    return converters;
}
