#!/usr/bin/env bash
# Draws the pictures of items anew: parts, materials, gifts. They are kept with the content, so nobody needs this to build. It
# wants ImageMagick.
set -euo pipefail
items=$(cd "$(dirname "$0")/../content/bundles/ui/items" && pwd)
light='#dfe6f1' metal='#b9c5d8' shade='#8797b0' dark='#2a3550' warm='#f08a2c' blue='#2f7de0' red='#d8483c'

item() { # name drawing, on 128 x 128
    convert -size 512x512 xc:none -draw "scale 4,4 stroke-linecap round stroke-linejoin round $2" -filter Box -resize 128x128 -depth 8 \
        -strip -define png:exclude-chunks=date,time "PNG32:$items/item_$1.png"
}

# --- parts ------------------------------------------------------------------------------------------------------------------
item engine "stroke $shade stroke-width 3 fill $metal path 'M 30,54 L 46,54 L 46,42 L 88,42 L 98,56 L 98,92 L 84,98 L 44,98 L 30,84 Z'
    fill $light rectangle 50,26 60,42 rectangle 72,26 82,42 fill $warm rectangle 44,20 88,28
    fill $shade path 'M 98,62 L 110,62 L 110,86 L 98,86 Z' path 'M 30,60 L 18,60 L 18,80 L 30,80 Z'
    stroke $light stroke-width 4 fill none path 'M 46,58 L 84,58 M 46,70 L 84,70 M 46,82 L 84,82'"
item nitro "stroke $shade stroke-width 3 fill $blue roundrectangle 40,38 88,112 16,16 fill $metal rectangle 54,26 74,40
    fill $light rectangle 46,14 82,26 stroke none fill white path 'M 68,52 L 50,80 L 62,80 L 58,100 L 78,70 L 66,70 Z'"
item turbo "stroke $shade stroke-width 3 fill $metal circle 58,66 58,26 rectangle 58,26 108,52 fill $light rectangle 100,22 112,56
    fill $dark circle 58,66 58,44 stroke $light stroke-width 5 fill none path 'M 58,66 Q 60,52 70,52 M 58,66 Q 72,64 74,74
    M 58,66 Q 64,80 56,86 M 58,66 Q 46,78 40,72 M 58,66 Q 42,60 46,50' stroke none fill $warm circle 58,66 58,60"
item steering "stroke $dark stroke-width 14 fill none circle 64,64 64,22 stroke $metal stroke-width 10 path 'M 24,60 L 104,60 M 64,62 L 64,104'
    stroke none fill $light circle 64,62 64,48 fill $warm circle 64,62 64,55"
item suspension "stroke $light stroke-width 10 path 'M 64,14 L 64,114' stroke $dark stroke-width 4 fill $metal rectangle 46,76 82,104
    stroke $red stroke-width 9 fill none path 'M 40,32 L 88,40 L 40,50 L 88,58 L 40,68 L 88,76'
    stroke $shade stroke-width 3 fill $metal roundrectangle 36,18 92,30 4,4 circle 64,112 64,102"
# --- materials, drinks, gifts -----------------------------------------------------------------------------------------------
item carbon "stroke $dark stroke-width 3 fill '#454f63' path 'M 24,46 L 74,22 L 108,42 L 58,68 Z' fill '#2f3747' path 'M 24,46 L 58,68 L 58,104 L 24,80 Z'
    fill '#39425a' path 'M 58,68 L 108,42 L 108,76 L 58,104 Z' stroke '#7d8aa5' stroke-width 3 fill none
    path 'M 40,38 L 74,60 M 57,30 L 92,51 M 41,57 L 41,92 M 75,60 L 75,94 M 92,51 L 92,85 M 24,63 L 58,86 M 58,86 L 108,59'"
item manual "stroke $dark stroke-width 3 fill $light path 'M 34,28 L 98,28 L 98,108 L 34,108 Z' fill $red path 'M 28,20 L 90,20 L 90,100 L 28,100 Z'
    stroke none fill white path 'M 46,66 L 46,54 L 56,50 L 62,40 L 76,40 L 82,52 L 82,66 Z' fill $red circle 54,66 54,60 circle 74,66 74,60
    fill white rectangle 40,80 78,85"
item gift "stroke $shade stroke-width 3 fill $blue rectangle 26,56 102,108 fill '#58a6ff' rectangle 20,40 108,58 stroke none fill '#ffc531'
    rectangle 57,40 71,108 stroke '#ffc531' stroke-width 8 fill none path 'M 64,40 C 40,40 34,14 50,16 C 60,18 64,30 64,40 C 64,30 68,18 78,16 C 94,14 88,40 64,40'"
item clothes "stroke $dark stroke-width 3 fill $warm path 'M 44,24 L 84,24 L 112,44 L 100,66 L 90,60 L 90,106 L 38,106 L 38,60 L 28,66 L 16,44 Z'
    fill $light path 'M 52,24 L 64,42 L 76,24 Z' stroke $dark stroke-width 3 path 'M 64,42 L 64,106' stroke none fill $light rectangle 38,72 90,78"
item letter "stroke $shade stroke-width 3 fill $light rectangle 18,34 110,98 fill none path 'M 18,34 L 64,72 L 110,34 M 18,98 L 52,62 M 110,98 L 76,62'
    stroke none fill $red circle 64,72 64,59 fill white path 'M 64,64 L 67,70 L 74,71 L 69,75 L 70,82 L 64,78 L 58,82 L 59,75 L 54,71 L 61,70 Z'"

# --- the boxes of the pier, by their number ------------------------------------------------------------------------------------
box() { # number top left-side right-side sign
    convert -size 1024x1024 xc:none -draw "scale 8,8 stroke-linecap round stroke-linejoin round stroke $dark stroke-width 2.5
        fill $3 path 'M 12,48 L 64,72 L 64,118 L 12,92 Z' fill $4 path 'M 64,72 L 116,48 L 116,92 L 64,118 Z'
        fill $2 path 'M 12,48 L 64,24 L 116,48 L 64,72 Z' stroke-width 1.6 fill none
        path 'M 22,58 L 22,92 M 32,63 L 32,97 M 96,63 L 96,97 M 106,58 L 106,92'
        path 'M 30,40 L 82,64 M 46,32 L 98,56'
        stroke-width 2.5 fill $2 path 'M 8,42 L 64,68 L 64,80 L 8,54 Z' fill $3 path 'M 64,68 L 120,42 L 120,54 L 64,80 Z'
        fill $light path 'M 64,70 L 84,74 L 84,94 L 64,104 L 44,94 L 44,74 Z' stroke none fill $4 $5" -filter Box -resize 256x256 \
        -strip -define png:exclude-chunks=date,time "PNG32:$items/../shop/box_$1.png"
}
box 1 '#7ec2ff' '#2f7de0' '#1d57ab' "rectangle 60,78 68,98 rectangle 54,84 74,92"
box 2 '#ffc27a' '#f08a2c' '#b85a10' "path 'M 68,76 L 53,92 L 62,92 L 59,102 L 75,86 L 66,86 Z'"
box 3 '#d9b3ff' '#8d4fe0' '#5b2aa3' "path 'M 64,74 L 68,84 L 78,84 L 70,90 L 73,100 L 64,94 L 55,100 L 58,90 L 50,84 L 60,84 Z'"
