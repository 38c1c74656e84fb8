#!/usr/bin/env python3
"""Draws traces of the driving yard: the road from above and the speed along the way.

    DRIVING_TRACES=/tmp build/release/tests/game_tests --gtest_filter='Driving*'
    tests/draw_trace.py /tmp/drift-all-rounder.csv picture.png

Green is the driven line on the ground, red in a drift, blue in the air; a tick every 0.25 s shows where the nose points.
"""
import csv
import struct
import sys
import zlib

WIDTH, HEIGHT, GRAPH = 1200, 900, 160
DRIFT, AIR, GROUND, NOSE = (220, 60, 50), (60, 90, 220), (30, 140, 60), (90, 90, 90)


def main(trace, picture):
    rows = [{k: float(v) for k, v in row.items()} for row in csv.DictReader(open(trace))]
    pixels = bytearray([255]) * (WIDTH * HEIGHT * 3)

    def dot(x, y, color):
        if 0 <= x < WIDTH and 0 <= y < HEIGHT:
            at = (int(y) * WIDTH + int(x)) * 3
            pixels[at:at + 3] = bytes(color)

    def line(x0, y0, x1, y1, color):
        steps = int(max(abs(x1 - x0), abs(y1 - y0), 1))
        for i in range(steps + 1):
            dot(x0 + (x1 - x0) * i / steps, y0 + (y1 - y0) * i / steps, color)

    left, right = min(r["x"] for r in rows) - 5, max(r["x"] for r in rows) + 5
    low, high = min(r["z"] for r in rows) - 5, max(r["z"] for r in rows) + 5
    scale = min(WIDTH / (right - left), (HEIGHT - GRAPH) / (high - low))
    fastest = max(r["kmh"] for r in rows) or 1
    next_tick = 0
    for before, now in zip(rows, rows[1:]):
        color = DRIFT if now["drifting"] else AIR if now["state"] == 2 else GROUND
        x0, y0 = (before["x"] - left) * scale, HEIGHT - GRAPH - (before["z"] - low) * scale
        x1, y1 = (now["x"] - left) * scale, HEIGHT - GRAPH - (now["z"] - low) * scale
        line(x0, y0, x1, y1, color)
        if now["time"] >= next_tick:
            next_tick = now["time"] + 0.25
            line(x1, y1, x1 + now["forwardX"] * 14, y1 - now["forwardZ"] * 14, NOSE)
        share = lambda r: (r["time"] / rows[-1]["time"] * WIDTH, HEIGHT - 5 - r["kmh"] / fastest * (GRAPH - 20))
        line(*share(before), *share(now), color)

    lines = b"".join(b"\0" + pixels[y * WIDTH * 3:(y + 1) * WIDTH * 3] for y in range(HEIGHT))
    chunk = lambda kind, data: struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    with open(picture, "wb") as file:
        file.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", WIDTH, HEIGHT, 8, 2, 0, 0, 0)) +
                   chunk(b"IDAT", zlib.compress(lines)) + chunk(b"IEND", b""))
    print(f"{picture}: {rows[-1]['time']:.1f} s, up to {fastest:.0f} km/h, {scale:.1f} pixels per metre")


main(*sys.argv[1:3])
