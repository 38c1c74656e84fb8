#include "tools/pack/Converter.h"
#include "tools/pack/Tables.h"
#include "tools/pack/cars/CarFiles.h"

const std::vector<ConverterEntry>& Converters() {
    static const std::vector<ConverterEntry> converters = {
        {".car.json", cars::ConvertCar},
        {".table.json", ConvertTable},
    };
    return converters;
}
