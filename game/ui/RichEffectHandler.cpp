/*
 * Cuts marked-up text for a typing effect. The constructor scans the text once into positions of
 * visible characters and pairs of tags, and the other methods search these without changing them.
 * SubRichEffect takes a position in the text with its tags, while FirstLetters takes a number of
 * visible characters. Positions count UTF-16 units, not bytes.
 */
#include "game/ui/RichEffectHandler.h"

#include <algorithm>

#include "engine/base/Text.h"

RichEffectHandler::RichEffectHandler(const std::string& originString) : m_originString(ToUtf16(originString)) {
    Scan();
}

// At most one of openAt and closeAt is set, and while one is, characters are not visible.
// "a<b>c</b>" gives the visible positions 0 and 4 and the pair 1 to 3 with 5 to 8. Tag names are
// not compared: a closing tag takes the opening one read last.
void RichEffectHandler::Scan() {
    std::vector<Tag> open;
    int openAt = -1, closeAt = -1, length = int(m_originString.size());
    for (int p = 0; p < length; ++p) {
        char16_t character = m_originString[p];
        if (character == u'<') {
            bool isClosing = p + 1 < length && m_originString[p + 1] == u'/';
            closeAt = isClosing ? p : -1;
            openAt = isClosing ? -1 : p;
            if (isClosing) ++p;
        } else if (character == u'>') {
            if (openAt != -1) {
                open.push_back({openAt, p});
            } else if (closeAt != -1 && !open.empty()) {
                m_typeTextNEffect.push_back({open.back(), {closeAt, p}});
                open.pop_back();
            }
            openAt = closeAt = -1;
        } else if (openAt == -1 && closeAt == -1) {
            m_typeContent.push_back(p);
        }
    }
}

int RichEffectHandler::FixIndex(int index) const {
    auto next = std::lower_bound(m_typeContent.begin(), m_typeContent.end(), index);
    return next == m_typeContent.end() ? -1 : *next;
}

bool RichEffectHandler::SubRichEffect(int index, std::string& subString) const {
    int last = int(m_originString.size()) - 1;
    if (index >= GetContentLength()) index = last;
    std::u16string cut;
    if (std::binary_search(m_typeContent.begin(), m_typeContent.end(), index)) {
        cut = CutAtCharacter(index);
    } else {
        index = BesideTag(index);
        // An empty text has last = -1, which the maximum turns into an empty cut.
        cut = m_originString.substr(0, std::max(0, index));
    }
    subString = WithLineBreaks(cut);
    // For a text that ends with a paired closing tag, BesideTag has moved index one past last, so
    // this is true even with the whole text shown.
    return index != last;
}

std::string RichEffectHandler::FirstLetters(int count) const {
    if (count >= GetContentLength()) return WithLineBreaks(m_originString);
    return count > 0 ? WithLineBreaks(CutAtCharacter(m_typeContent[size_t(count) - 1])) : "";
}

/// Tables write them as two characters; the cut may lie between these.
std::string RichEffectHandler::WithLineBreaks(const std::u16string& text) {
    std::string shown = ReplaceAll(ToUtf8(text), "\\n", "\n");
    if (shown.ends_with('\\')) shown.pop_back();
    return shown;
}

std::u16string RichEffectHandler::CutAtCharacter(int index) const {
    std::u16string cut = m_originString.substr(0, index + 1);
    const RichEffect* around = nullptr;
    for (const RichEffect& pair : m_typeTextNEffect) {
        if (pair.begin.index_begin > index) break;
        around = &pair;
    }
    // The cut lies inside the pair if its closing tag starts later: "a<b>cd</b>" cut at 4 becomes
    // "a<b>c" and gets "</b>" appended.
    if (around && around->end.index_begin >= index)
        cut.append(m_originString, around->end.index_begin, around->end.index_end - around->end.index_begin + 1);
    return cut;
}

/// Before an opening tag, or behind a closing one.
int RichEffectHandler::BesideTag(int index) const {
    for (const RichEffect& pair : m_typeTextNEffect) {
        if (pair.begin.Contains(index)) return pair.begin.index_begin;
        // One past the '>' so that a cut of that length keeps the closing tag whole.
        if (pair.end.Contains(index)) return std::min(pair.end.index_end + 1, int(m_originString.size()));
    }
    return std::min(index, int(m_originString.size()));
}
