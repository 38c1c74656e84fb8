/*
 * Turns JSON text into a tree of Values and back. ParseJson runs a JsonReader, whose methods call
 * each other by nesting and all move one shared cursor and line count; the first mistake throws
 * with the current line. WriteValue walks a tree the same way and appends to a single string. The
 * reader also takes comments and trailing commas, which the writer does not produce.
 */
#include "engine/assets/Json.h"

#include <charconv>

#include "engine/base/Text.h"

namespace engine {

namespace {

class JsonReader {
public:
    explicit JsonReader(std::string_view text) : at(text.data()), end(text.data() + text.size()) {}

    Value ReadAll() {
        Value value = ReadValue(0);
        SkipBlanks();
        if (at != end) Fail("something follows the end");
        return value;
    }

private:
    [[noreturn]] void Fail(const std::string& what) const { throw Error("line " + ToText(line) + ": " + what); }

    void SkipBlanks() {
        while (at != end) {
            // The three bytes of a UTF-8 byte order mark count as blanks, so a file that begins
            // with one can be read.
            if (*at == '\n') ++line, ++at;
            else if (*at == ' ' || *at == '\t' || *at == '\r' || *at == '\xEF' || *at == '\xBB' || *at == '\xBF') ++at;
            else if (StartsWith("//"))
                while (at != end && *at != '\n') ++at;
            else if (StartsWith("/*")) {
                for (at += 2; at != end && !StartsWith("*/"); ++at) line += *at == '\n';
                if (at == end) Fail("a comment does not end");
                at += 2;
            } else return;
        }
    }
    bool StartsWith(std::string_view word) const { return std::string_view(at, size_t(end - at)).starts_with(word); }
    bool Take(char c) {
        SkipBlanks();
        if (at == end || *at != c) return false;
        ++at;
        return true;
    }
    void Expect(char c) {
        if (!Take(c)) Fail(std::string("expected ") + c);
    }

    Value ReadValue(int depth) {
        // The outermost value has depth 0, so 101 levels pass and the next one fails. The limit
        // keeps nested input from using up the call stack.
        if (depth > 100) Fail("too deep");
        SkipBlanks();
        if (at == end) Fail("ends too early");
        switch (*at) {
            case '{': return ReadMap(depth);
            case '[': return ReadList(depth);
            case '"': return ReadText();
            default: return ReadWord();
        }
    }

    Value ReadMap(int depth) {
        auto map = std::make_shared<MapData>();
        map->line = line;
        ++at;
        // Tested again after each comma, which is what allows both "{}" and a trailing comma as in
        // {"a": 1,}. Without a comma the closing brace must follow.
        while (!Take('}')) {
            SkipBlanks();
            if (at == end || *at != '"') Fail("expected a name in quotes");
            std::string key = ReadText();
            Expect(':');
            if (!map->items.Add(key, ReadValue(depth + 1))) Fail("\"" + key + "\" stands here twice");
            if (!Take(',')) {
                Expect('}');
                break;
            }
        }
        return std::shared_ptr<Container>(map);
    }

    Value ReadList(int depth) {
        auto list = std::make_shared<ListData>();
        list->line = line;
        ++at;
        while (!Take(']')) {
            list->items.push_back(ReadValue(depth + 1));
            if (!Take(',')) {
                Expect(']');
                break;
            }
        }
        return std::shared_ptr<Container>(list);
    }

    std::string ReadText() {
        std::string text;
        // Begins on the opening quote. Each branch leaves the cursor on the last character it
        // used, because the loop itself steps on.
        for (++at; at != end && *at != '"'; ++at) {
            if (*at == '\n') Fail("a text does not end on its line");
            if (*at != '\\') {
                text += *at;
                continue;
            }
            if (++at == end) break;
            switch (*at) {
                case 'n': text += '\n'; break;
                case 't': text += '\t'; break;
                case 'r': text += '\r'; break;
                case 'b': text += '\b'; break;
                case 'f': text += '\f'; break;
                case 'u': text += ReadUnicode(); break;
                // Covers the escaped quote, backslash and slash; an unknown escape such as \q
                // simply gives q.
                default: text += *at;
            }
        }
        if (at == end) Fail("a text does not end");
        ++at;
        return text;
    }

    std::string ReadUnicode() {
        std::u16string units;
        for (;;) {
            unsigned unit = 0;
            if (end - at < 5 || std::from_chars(at + 1, at + 5, unit, 16).ptr != at + 5) Fail("\\u wants four digits");
            at += 4;
            units += char16_t(unit);
            bool isHalf = unit >= 0xD800 && unit < 0xDC00;
            if (!isHalf || end - at < 3 || at[1] != '\\' || at[2] != 'u') return ToUtf8(units);
            at += 2;
        }
    }

    Value ReadWord() {
        const char* begin = at;
        while (at != end && (std::isalnum(static_cast<unsigned char>(*at)) || *at == '-' || *at == '+' || *at == '.'))
            ++at;
        std::string_view word(begin, size_t(at - begin));
        if (word == "true") return true;
        if (word == "false") return false;
        if (word == "null") return {};
        // Whole numbers are tried first, so 2000 stays an integer and 0.5 becomes a double.
        if (auto whole = ParseInt(word)) return *whole;
        if (auto number = ParseNumber(word)) return *number;
        // An empty word means that the cursor stands on a character no value can begin with.
        // Reading it is fine, since ReadValue has ruled out the end.
        Fail(word.empty() ? std::string("unexpected ") + *at : "no value: " + std::string(word));
    }

    const char *at, *end;
    int line = 1;
};

void WriteText(std::string& to, const std::string& text) {
    to += '"';
    for (char c : text) {
        if (c == '"' || c == '\\') to += '\\', to += c;
        else if (c == '\n') to += "\\n";
        else if (static_cast<unsigned char>(c) < 0x20)
            to += "\\u00" + std::string(1, "01"[c >> 4]) + "0123456789abcdef"[c & 15];
        else to += c;
    }
    to += '"';
}

void WriteValue(std::string& to, const Value& value) {
    if (auto* flag = value.As<bool>()) to += *flag ? "true" : "false";
    else if (auto* whole = value.As<int64_t>()) to += ToText(*whole);
    else if (auto* number = value.As<double>()) to += std::isfinite(*number) ? ToText(*number) : "null";
    else if (auto* text = value.As<std::string>()) WriteText(to, *text);
    else if (auto* container = value.As<std::shared_ptr<Container>>()) {
        bool isMap = (*container)->IsMap();
        to += isMap ? '{' : '[';
        for (size_t i = 0; i < (*container)->Count(); ++i) {
            if (i) to += ',';
            if (isMap) WriteText(to, *(*container)->KeyAt(i).As<std::string>()), to += ':';
            WriteValue(to, (*container)->At(i));
        }
        to += isMap ? '}' : ']';
    } else to += "null";
}

}  // namespace

Value ParseJson(std::string_view text) { return JsonReader(text).ReadAll(); }

std::string WriteJson(const Value& value) {
    std::string text;
    WriteValue(text, value);
    return text;
}

// The reference points into the container that value shares, so the caller must keep the Value
// while using it, as ReadMaterial does with its parsed text.
const Container& WantMap(const Value& value) {
    auto* container = value.As<std::shared_ptr<Container>>();
    if (!container || !*container || !(*container)->IsMap())
        throw Error(std::string("wanted a map, got ") + value.KindName());
    return **container;
}

}  // namespace engine
