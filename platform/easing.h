#pragma once
// Part of the way from 0 to 1 for the part of the time that has passed.
using Easing = double (*)(double);
double linear(double t);
double inQuad(double t);
double outQuad(double t);
double inOutQuad(double t);
double inCubic(double t);
double outCubic(double t);
double inOutCubic(double t);
double inQuart(double t);
double inSine(double t);
double outSine(double t);
double inOutSine(double t);
double inExpo(double t);
double outExpo(double t);
double inCirc(double t);
double outCirc(double t);
double inBack(double t);
double outBack(double t);
double inOutBack(double t);
double outInBack(double t);
double outElastic(double t);
double outBounce(double t);
double continuousLoop(double t);  // there and back
