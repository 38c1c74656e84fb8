#!/usr/bin/env bash
# Puts all sources into the format of .clang-format.
set -euo pipefail
cd "$(dirname "$0")/.."
git ls-files --cached --others --exclude-standard '*.h' '*.cpp' | xargs -n 20 -P "$(nproc)" clang-format-16 -i
