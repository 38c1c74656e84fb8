#!/usr/bin/env bash
# Draws the shapes and signs of the menus anew, for whoever wants them in another size or form. They are kept with the
# content, so nobody needs this to build. It wants ImageMagick.
set -euo pipefail
controls=$(cd "$(dirname "$0")/../content/bundles/ui/controls" && pwd)
cd "$(mktemp -d)"
dark='#0b1220'
smooth="stroke-linecap round stroke-linejoin round"

draw() { # size-when-drawn size-when-kept file arguments...: everything is drawn large and reduced
    convert -size "$1" xc:none "${@:4}" -filter Box -resize "$2" -strip -define png:exclude-chunks=date,time "PNG32:$3"
}

# --- white signs, drawn on 96 x 96 ------------------------------------------------------------------------------------------

sign() { # name drawing
    draw 384x384 64x64 "icon_$1.png" -fill none -stroke white -strokewidth 8 -draw "scale 4,4 $smooth $2"
}
sign car "path 'M 12,62 L 12,50 L 26,44 L 36,28 L 64,28 L 76,44 L 86,50 L 86,62' path 'M 44,64 L 54,64' path 'M 30,44 L 72,44'
    circle 31,66 31,57 circle 68,66 68,57"
sign shop "path 'M 20,36 L 76,36 L 82,82 L 14,82 Z' path 'M 34,46 L 34,32 C 34,10 62,10 62,32 L 62,46'"
sign day "roundrectangle 16,22 80,82 8,8 path 'M 18,40 L 78,40 M 34,12 L 34,26 M 62,12 L 62,26 M 36,60 L 45,69 L 62,53'"
sign cup "path 'M 30,16 L 66,16 L 66,38 C 66,54 58,62 48,62 C 38,62 30,54 30,38 Z' path 'M 30,24 L 16,24 C 16,40 22,46 32,46'
    path 'M 66,24 L 80,24 C 80,40 74,46 64,46' path 'M 48,62 L 48,78 M 32,82 L 64,82'"
sign paint "stroke none fill white path 'M 48,10 C 58,30 78,42 78,60 C 78,78 64,88 48,88 C 32,88 18,78 18,60 C 18,42 38,30 48,10 Z'
    fill none stroke $dark stroke-width 6 path 'M 32,60 C 32,70 38,76 47,76'"
sign tune "path 'M 66,14 C 50,12 42,26 48,40 L 18,70 C 10,78 20,88 28,80 L 58,50 C 72,56 86,46 84,30 L 72,42 L 60,38 L 56,26 Z'"
sign box "path 'M 48,12 L 82,30 L 82,68 L 48,86 L 14,68 L 14,30 Z' path 'M 14,30 L 48,48 L 82,30 M 48,48 L 48,86'"
sign lock "fill white roundrectangle 22,46 74,82 6,6 fill none stroke-width 9 path 'M 32,44 L 32,32 C 32,10 64,10 64,32 L 64,44'"
sign people "fill white stroke none circle 36,32 36,18 path 'M 12,78 C 12,46 60,46 60,78 Z' circle 67,38 67,27
    path 'M 66,78 C 66,66 62,60 58,56 C 74,48 88,58 88,78 Z'"
sign crown "fill white path 'M 18,74 L 13,32 L 33,48 L 48,22 L 63,48 L 83,32 L 78,74 Z'"
sign clock "circle 48,48 48,14 path 'M 48,28 L 48,48 L 62,58'"
sign plus "stroke-width 12 path 'M 48,20 L 48,76 M 20,48 L 76,48'"
sign place "path 'M 48,86 C 30,62 22,50 22,38 C 22,20 34,10 48,10 C 62,10 74,20 74,38 C 74,50 66,62 48,86 Z' circle 48,38 48,29"
sign list "fill white stroke-width 4 rectangle 16,18 42,42 rectangle 54,18 80,42 rectangle 16,54 42,78 rectangle 54,54 80,78"
sign ghost "path 'M 20,82 L 20,44 C 20,6 76,6 76,44 L 76,82 L 62,70 L 48,82 L 34,70 Z' fill white circle 38,44 38,40 circle 58,44 58,40"
sign dice "roundrectangle 16,16 80,80 12,12 fill white stroke-width 3 circle 34,34 34,29 circle 62,62 62,57 circle 48,48 48,43
    circle 62,34 62,29 circle 34,62 34,57"
sign gift "path 'M 18,44 L 18,82 L 78,82 L 78,44' rectangle 12,28 84,44 path 'M 48,28 L 48,82'
    path 'M 48,28 C 30,28 26,10 38,10 C 46,10 48,20 48,28 C 48,20 50,10 58,10 C 70,10 66,28 48,28'"
sign heart "fill white stroke-width 2 path 'M 48,86 C 20,64 10,50 10,34 C 10,8 42,6 48,28 C 54,6 86,8 86,34 C 86,50 76,64 48,86 Z'"
sign finger "stroke $dark stroke-width 5 fill white path 'M 36,14 C 36,4 50,4 50,14 L 50,42 C 52,36 62,38 62,44 C 64,40 74,42 74,50
    C 76,46 86,48 86,56 L 86,68 C 86,84 76,92 62,92 L 56,92 C 46,92 40,86 34,78 L 18,58 C 14,50 24,46 30,52 L 36,58 Z'"

# --- what one pays with -----------------------------------------------------------------------------------------------------

draw 384x384 64x64 coin.png -draw "scale 4,4 stroke #b86a06 stroke-width 6 fill #ffc531 circle 48,48 48,10
    stroke #ffe9a0 stroke-width 5 fill none circle 48,48 48,22 stroke none fill #b86a06
    path 'M 50,30 L 62,30 L 46,66 L 34,66 Z'"
draw 384x384 64x64 ticket.png -draw "scale 4,4 $smooth stroke #1d4fb0 stroke-width 6 fill #58a6ff path 'M 24,24 L 90,24 L 72,72 L 6,72 Z'
    stroke none fill white path 'M 48,34 L 52,43 L 62,44 L 54,50 L 56,60 L 47,55 L 38,60 L 41,50 L 33,44 L 43,43 Z'"

# --- shapes: they lean like the plates of the race view and keep their ends when they are stretched ---------------------------

lean() { # file size-when-drawn size-when-kept polygon-and-stroke: white, a little lighter at the top, darker along its foot
    convert -size "$2" xc:black -fill white -stroke white -draw "stroke-linejoin round $4" mask.png
    local height=${2#*x}
    convert -size "${2%x*}x$((height * 9 / 10))" gradient:white-'#f2f2f2' \( -size "${2%x*}x$((height - height * 9 / 10))" xc:'#cfcfcf' \) \
        -append mask.png -alpha off -compose CopyOpacity -composite -filter Box -resize "$3" -strip \
        -define png:exclude-chunks=date,time "PNG32:$1.png"
}
lean LeanShape 640x480 160x120 "stroke-width 48 polygon 112,34 608,34 532,446 32,446"
draw 512x512 128x128 CardRim.png -fill none -stroke white -strokewidth 36 -draw "roundrectangle 28,28 483,483 112,112"
# From solid to nothing, to the right and upwards: below words on the picture.
convert -size 8x256 gradient:white-black -rotate -90 -evaluate pow 1.15 mask.png
convert -size 256x8 xc:white mask.png -alpha off -compose CopyOpacity -composite -strip -define png:exclude-chunks=date,time PNG32:FadeRight.png
convert mask.png -rotate -90 up.png
convert -size 8x256 xc:white up.png -alpha off -compose CopyOpacity -composite -strip -define png:exclude-chunks=date,time PNG32:FadeUp.png

cp icon_*.png coin.png ticket.png LeanShape.png CardRim.png FadeRight.png FadeUp.png "$controls/"
